import { entityCache } from '../../data/storage/entityCache.ts';
import { LoadingScenarioAnimation } from '../../ruleEditor/rule/loadingScenarioAnimation.tsx';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { LabelWithDescription } from '../../ui/lists/labelWithDescription.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { type DeviceChoice, TemplateDevicePickList } from '../pages/templateDevicePickList.tsx';
import { startWizard, type WizardStartParams } from '../pages/wizardController.ts';
import { WizardFirstStep } from '../pages/wizardFirstStep.tsx';
import { asFirstStepOf } from '../pages/wizardPageGuard.tsx';
import { getMouldProtectionController } from '../templateControllerFactory.ts';
import type { MouldProtectionController } from './mouldProtectionController.ts';
import { type MouldProtectionDevice, mouldProtectionHelpers } from './mouldProtectionHelpers.ts';

interface MouldProtectionFanPageProps {
  params: WizardStartParams;
}

interface State {
  /** Not before the page is on show: they take a while to find. */
  fans?: MouldProtectionDevice[];
  choice?: Pick<DeviceChoice, 'id'>;
}

/** The row for homes without a fan. */
const noFanId = '-1';
const getNoFanRows = (): DeviceChoice[] =>
  mouldProtectionHelpers.getNotification()
    ? [{ id: noFanId, label: coreLocalise('MouldReductionNoFanTag'), leaveSpace: true }]
    : [];

/** The first step: a fan, or a notification in its place. */
class MouldProtectionFan extends StoreConnectedPage<MouldProtectionFanPageProps, State> {
  readonly #controller = getMouldProtectionController() as MouldProtectionController;

  constructor(props: MouldProtectionFanPageProps) {
    super(props);
    const { viewModel, title } = this.#controller;
    startWizard(this.#controller, props.params);
    entityCache.scenarioData.addOrUpdateObject('LoadingScenario', { name: title });
    this.state = { choice: viewModel.getAction().fan };
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.defer(() => this.setState({ fans: this.#controller.getFans() }), 0);
  }

  #next = (): void => {
    const { viewModel } = this.#controller;
    const { fans, choice } = this.state;
    viewModel.initState();
    this.#controller.setNotificationPage('undo');
    if (choice?.id === noFanId) this.#controller.setNotificationPage('add');
    else viewModel.action.fan = fans?.find(({ id }) => id === choice?.id);
    this.goTo(this.#controller.getNextLink()!);
  };

  override render() {
    const { fans, choice } = this.state;
    if (!fans) return <LoadingScenarioAnimation />;
    return (
      <WizardFirstStep
        controller={this.#controller}
        redirectLink={this.getFilteredBackUrl(['browsingByCategory'])}
        hasChoice={choice !== undefined}
        isNextDisabled={!choice}
        onNext={this.#next}
      >
        <LabelWithDescription
          text="MouldReductionSelectFanHeaderTag"
          description="MouldReductionSelectFanDescriptionTag"
        />
        <TemplateDevicePickList
          devices={[...getNoFanRows(), ...fans]}
          selectedDevice={choice}
          onSelectionChanged={(device) => this.setState({ choice: device })}
        />
      </WizardFirstStep>
    );
  }
}

export const MouldProtectionFanPage = asFirstStepOf('MouldProtection')(MouldProtectionFan);

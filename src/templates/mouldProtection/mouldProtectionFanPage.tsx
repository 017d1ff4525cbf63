/*
 * Lets the user choose the fan, or the notification in its place, as the first step of the wizard.
 * The constructor starts the wizard and takes the earlier choice from the view model, and the list
 * appears once the page is mounted. The choice stays in the state of the page until Next, when
 * `#goOn` writes it to the view model. A changed choice resets what the view model held before.
 */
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
  /** The page is on show: the fans take a while to find. */
  isShown: boolean;
  choiceId?: string;
}

/** The row for homes without a fan. */
const noFanId = '-1';
/**
 * Without a device that can send the notification the row is missing, and just the fans are on
 * offer.
 */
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
    const { fan, notification } = viewModel.getAction();
    this.state = { isShown: false, choiceId: notification ? noFanId : fan?.id };
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // The timeout lets the animation be painted before the search for fans, which runs within
    // `render`, blocks the thread.
    this.defer(() => this.setState({ isShown: true }), 0);
  }

  /**
   * No fan means that the row without a fan was chosen, since its id is not found among the fans.
   */
  #goOn(fan: MouldProtectionDevice | undefined): void {
    const { viewModel } = this.#controller;
    const { action } = viewModel;
    // Going on with the same choice keeps the sensors that were chosen in later steps. Fan A taken
    // again changes nothing, while fan B starts afresh.
    const isAsBefore = fan ? fan.id === action.fan?.id : action.notification !== undefined;
    if (!isAsBefore) {
      // The reset comes first. The fan is set last and through `viewModel.action` read anew, so
      // that it lands in whatever object the reset leaves there.
      viewModel.initState();
      this.#controller.setNotificationPage(fan ? 'undo' : 'add');
      if (fan) viewModel.action.fan = fan;
    }
    this.goTo(this.#controller.getNextLink()!);
  }

  override render() {
    const { isShown, choiceId } = this.state;
    if (!isShown) return <LoadingScenarioAnimation />;
    const fans = this.#controller.getFans();
    const rows = [...getNoFanRows(), ...fans];
    // A stored fan that is no longer on offer is not found here, so Next stays disabled until
    // another row is chosen.
    const choice = rows.find(({ id }) => id === choiceId);
    return (
      <WizardFirstStep
        controller={this.#controller}
        redirectLink={this.getFilteredBackUrl(['browsingByCategory'])}
        hasChoice={choice !== undefined}
        isNextDisabled={!choice}
        onNext={() => this.#goOn(fans.find(({ id }) => id === choiceId))}
      >
        <LabelWithDescription
          text="MouldReductionSelectFanHeaderTag"
          description="MouldReductionSelectFanDescriptionTag"
        />
        <TemplateDevicePickList
          devices={rows}
          selectedDevice={choice}
          onSelectionChanged={({ id }) => this.setState({ choiceId: id })}
        />
      </WizardFirstStep>
    );
  }
}

export const MouldProtectionFanPage = asFirstStepOf('MouldProtection')(MouldProtectionFan);

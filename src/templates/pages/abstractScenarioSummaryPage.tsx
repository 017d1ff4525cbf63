import type { ReactNode } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { findScenarioRecord } from '../../data/domain/scenarioLookups.ts';
import { mayConfigure } from '../../data/domain/users.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import type { InteractionDto } from '../../records/ruleRecords.ts';
import { LoadingScenarioAnimation } from '../../ruleEditor/rule/loadingScenarioAnimation.tsx';
import { RuleNotice } from '../../ruleEditor/rule/ruleNotice.tsx';
import { RuleSwitch } from '../../ruleEditor/rule/ruleSwitch.tsx';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ListItemMain } from '../../ui/lists/listItems.tsx';
import { SectionHeaderWithContent } from '../../ui/lists/sectionHeaders.tsx';
import { MainContentFrame, PageHeader } from '../../ui/pages/pageElements.tsx';
import { ifChanged, StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { SvgButton } from '../../ui/svgButton.tsx';
import { getController } from '../templateControllerFactory.ts';
import { getControllerCreatorFromTemplateId } from '../templateRegistry.ts';
import { templateViewHolder } from '../templateViewHolder.ts';
import type { TemplateWizardController } from '../templateWizardController.ts';
import { withUpToDateAnswers } from './upToDateAnswers.tsx';

const { VIEW_TYPE } = staticConfig.generalStatic;

interface AbstractScenarioSummaryPageProps {
  params: { templateId: string; scenarioId: string };
}

interface State {
  /** Of the view read last. Not before it is there. */
  controller?: TemplateWizardController<any>;
  /** The user may change scenarios. */
  legit: boolean;
}

/** What a wizard has made, with its switch. */
class AbstractScenarioSummary extends StoreConnectedPage<AbstractScenarioSummaryPageProps, State> {
  readonly #id = this.props.params.scenarioId;
  #stored: InteractionDto | undefined;
  /** The first reading waits for the page to show. */
  #isDue = false;

  constructor(props: AbstractScenarioSummaryPageProps) {
    super(props);
    this.state = { legit: false };
    this.connect('user', (user) => ({ legit: mayConfigure(user) }), ifChanged);
    this.observe('scenarios', () => this.#followStored());
    // A new plug-in may make a part of the rule known that was missing so far.
    this.observe('devices', ({ plugins }) => plugins && this.#isDue && this.#load());
    this.observe('restart', () => this.#followStored());
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.defer(() => this.#load(), 100);
  }

  #load(): void {
    this.#isDue = true;
    // The caches fill one by one: a scenario read meanwhile would lack its devices, and lose them when it is saved.
    if (getStore('restart').state.checking) return;
    const { templateId } = this.props.params;
    if (!getControllerCreatorFromTemplateId(templateId)) return this.#back();
    this.#stored = findScenarioRecord(this.#id);
    const controller = getController(templateId, this.#id, true);
    if (!templateViewHolder.isViewOf(templateId, true)) return this.#back();
    this.setState({ controller });
  }

  /** Another phone may have changed or deleted it. */
  #followStored(): void {
    if (!this.#isDue) return;
    const isRead = this.state.controller && findScenarioRecord(this.#id) === this.#stored;
    if (!isRead) this.#load();
  }

  /** Past the list of templates: after a save it lies behind this page. */
  #back = (): void => this.goBackTo(this.getFilteredBackUrl(['scenarios', 'device', 'home']));

  #location({ viewModel }: TemplateWizardController<any>): ReactNode {
    if (!viewModel.showLocationControl?.(VIEW_TYPE.SummaryView)) return null;
    return (
      <SectionHeaderWithContent title={coreLocalise('AbstractScenarioLocation_Tag')}>
        <ListItemMain title={viewModel.getLocationName() || coreLocalise('NoLocationSet')} />
      </SectionHeaderWithContent>
    );
  }

  override render() {
    const { controller, legit } = this.state;
    if (!controller) return <LoadingScenarioAnimation />;
    const { viewModel } = controller;
    const { metadata } = viewModel;
    const edit = legit && <SvgButton icon="edit" onClick={() => this.goTo(controller.getEditLink())} />;
    const Summary = controller.getSummaryViewPlaceholderControl();
    return (
      <>
        <PageHeader title={metadata.name} action={edit}>
          <SvgButton icon="back" onClick={this.#back} />
        </PageHeader>
        <MainContentFrame>
          {(viewModel.isInvalid() || viewModel.isBroken?.()) && (
            <RuleNotice>{coreLocalise('CustomScenario_InvalidNotification')}</RuleNotice>
          )}
          {metadata.showActive && legit && <RuleSwitch ruleId={this.#id} />}
          {this.#location(controller)}
          <Summary viewModel={viewModel} />
        </MainContentFrame>
      </>
    );
  }
}

export const AbstractScenarioSummaryPage = withUpToDateAnswers(AbstractScenarioSummary);

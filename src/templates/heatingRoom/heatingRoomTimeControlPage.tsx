/*
 * Shows the ways to divide the week as a list and stores the one that is tapped in the view model.
 * The tap then opens the next page, so there is no separate button to confirm. The plan itself is
 * made by the controller, but only when the view model has none kept for that division. The back
 * link and the progress bar stand above the list.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { BackComponent } from '../../ruleEditor/backComponent.tsx';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { LabelWithDescription } from '../../ui/lists/labelWithDescription.tsx';
import { ListGroup, ListGroupItem } from '../../ui/lists/listGroup.tsx';
import { ListItemInfo } from '../../ui/lists/listItems.tsx';
import { RowTitle } from '../../ui/lists/rowTitle.tsx';
import { MainContentFrame, MainContentWithSides } from '../../ui/pages/pageElements.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { SvgIcon } from '../../ui/svgIcon.tsx';
import { asStepOf } from '../pages/wizardPageGuard.tsx';
import { getHeatingRoomController } from '../templateControllerFactory.ts';
import type { HeatingRoomController } from './heatingRoomController.ts';
import type { Complexity } from './heatingRoomHelpers.ts';

/** The second step: how finely the week is divided. A tap leads on. */
class HeatingRoomTimeControl extends PromiseTrackingPage {
  /**
   * Set before the body of the constructor goes on after super, which is why the constructor can
   * use it at once.
   */
  readonly #controller = getHeatingRoomController() as HeatingRoomController;

  constructor(props: {}) {
    super(props);
    this.#controller.setCurrentStep(2);
  }

  /**
   * The view model has to be changed before the page is left, because the next step reads its
   * timespans on construction. Tapping the division that is already selected changes nothing and
   * just leads on, so edited times survive. Going from one division to another and back brings the
   * first plan back; the callback that proposes a new one runs only if none was kept.
   */
  #choose(complexity: Complexity): void {
    this.#controller.viewModel.divideWeek(complexity, () => this.#controller.getTimespans(complexity));
    this.goTo(this.#controller.getNextLink()!);
  }

  override render() {
    return (
      <>
        <BackComponent
          title={this.#controller.title}
          redirectLink={this.getBackUrl()}
          showProgressBar
          progressBarPercentage={this.#controller.getProgressPercentage()}
        />
        <MainContentFrame>
          <ListItemInfo>{coreLocalise('AbstractScenarioTimeControlSelectTimeSpanTag')}</ListItemInfo>
          <LabelWithDescription text="AbstractScenarioTimeControlStepTag" />
          <ListGroup>
            {this.#controller.viewModel.timeControlOptions.map(({ id, name, description }) => (
              <ListGroupItem key={id} onClick={() => this.#choose(id)}>
                <MainContentWithSides action={<SvgIcon iconName={staticConfig.generalStatic.System.Next} />}>
                  <RowTitle>{name}</RowTitle>
                  <p>{description}</p>
                </MainContentWithSides>
              </ListGroupItem>
            ))}
          </ListGroup>
        </MainContentFrame>
      </>
    );
  }
}

export const HeatingRoomTimeControlPage = asStepOf('HeatingRoom')(HeatingRoomTimeControl);

/*
 * Shows the heating plan for editing and passes changes on to the view model. That model is
 * changed in place: a handler calls one of its methods, then #changed draws anew and has the owner
 * validate. No state is kept in this component, not even which panels are open.
 */
import { Component } from 'react';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Panel } from '../../ui/lists/panel.tsx';
import { SectionHeaderWithContent } from '../../ui/lists/sectionHeaders.tsx';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { HeatingRoomTimespanEditor } from './heatingRoomTimespanEditor.tsx';
import type { HeatingRoomViewModel } from './heatingRoomViewModel.ts';

export interface HeatingRoomEditControlProps {
  viewModel: HeatingRoomViewModel;
  /** After each change. */
  validationCallback: () => void;
}

/** The whole plan, with a panel for each part of the week. */
export class HeatingRoomEditControl extends Component<HeatingRoomEditControlProps> {
  /**
   * The model stays the same object, so comparing props would reveal no change; forceUpdate draws
   * regardless. Handlers must alter the model before they call this, or the old values are
   * validated.
   */
  #changed = (): void => {
    this.forceUpdate();
    this.props.validationCallback();
  };

  override render() {
    const { viewModel } = this.props;
    return (
      <SectionHeaderWithContent title={coreLocalise('AbstractScenarioTimeControlStepTag')}>
        {viewModel.isUnreadable && (
          <ErrorBanner text={coreLocalise('AbstractScenarioHeatingRoomUnreadable')} />
        )}
        {viewModel.timespans.map((timespan, index) => (
          <Panel
            key={timespan.id}
            header={timespan.description}
            expanded={timespan.expanded ?? index === 0}
            onToggle={(expanded) => {
              // A stored false wins over the default, so the first panel, which is open at the
              // beginning, stays closed once the user has closed it.
              viewModel.updateTimespan({ ...timespan, expanded });
              this.#changed();
            }}
          >
            <HeatingRoomTimespanEditor
              timespan={timespan}
              selectedDevice={viewModel.selectedDevice}
              updateTimespan={(changed) => {
                viewModel.updateTimespan(changed);
                this.#changed();
              }}
              onNewTimespanClick={(timespanId) => {
                viewModel.addNewOptionToTimespan(timespanId);
                this.#changed();
              }}
              onDeleteTimespanClick={(timespanId, optionId) => {
                viewModel.deleteOptionFromTimespan(timespanId, optionId);
                this.#changed();
              }}
            />
          </Panel>
        ))}
      </SectionHeaderWithContent>
    );
  }
}

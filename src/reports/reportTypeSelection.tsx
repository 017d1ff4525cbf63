/*
 * Offers the kinds a report can take as icon buttons in a dialog and hands the chosen one to the
 * owner. Kinds and visibility are derived from the props into state, at construction and again
 * whenever props arrive, and rendering reads both from there. A choice leaves the dialog open
 * until the owner passes `showModal` as false, whereas closing by the user hides it here first and
 * then tells the owner.
 */
import { Component } from 'react';
import { getAllReportTypes } from '../plugins/reportDefinitions.ts';
import type { Device } from '../records/records.ts';
import type { ReportDefinition } from '../records/reportRecords.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { KitModal } from '../ui/dialogs/kitModal.tsx';
import { SvgIcon } from '../ui/svgIcon.tsx';
import { getAltTextForTypeIcon, getReportsTypeIconName, getReportTypeName } from './reportTexts.ts';
import './reportTypeSelection.css';

interface ReportTypeSelectionProps {
  device: Device;
  selectedCapability: string;
  selectedStateName?: string;
  /** The present kind, which is marked. */
  reportType?: string;
  showModal: boolean;
  /** The owner closes the dialog: it knows whether the kind changes anything. */
  onReportTypeUpdateHandler: (kind: string) => void;
  /** After the user has closed it. */
  updateShowModalHandler?: () => void;
}

interface ReportTypeSelectionState {
  reportTypes: ReportDefinition['Type'];
  showModal: boolean;
}

const stateOf = (props: ReportTypeSelectionProps): ReportTypeSelectionState => ({
  reportTypes: getAllReportTypes(props.device, props.selectedCapability, props.selectedStateName),
  showModal: props.showModal,
});

/** The kinds in which a report can be shown, as icons to choose from. */
export class ReportTypeSelection extends Component<ReportTypeSelectionProps, ReportTypeSelectionState> {
  override state = stateOf(this.props);

  /**
   * React calls this whenever the parent renders, even with equal props. An owner that still
   * passes `showModal` as true therefore reopens a dialog the user has closed, so it has to lower
   * the flag in `updateShowModalHandler`.
   */
  override UNSAFE_componentWillReceiveProps(next: ReportTypeSelectionProps): void {
    this.setState(stateOf(next));
  }

  triggerUpdate(kind: string): void {
    this.props.onReportTypeUpdateHandler(kind);
  }

  closeModal = (): void => {
    this.setState({ showModal: false });
    this.props.updateShowModalHandler?.();
  };

  override render() {
    const { reportTypes = [], showModal } = this.state;
    // An entry without a known key has no name and gets no button: `[{ list: {} }, { gallery: {}
    // }]` leaves only "list".
    const kinds = reportTypes.map(getReportTypeName).filter((kind) => kind !== undefined);
    return (
      <KitModal show={showModal} onHide={this.closeModal} backdrop="static">
        <KitModal.Header closeButton>
          <KitModal.Title>{coreLocalise('ReportTypeTitleTag')}</KitModal.Title>
        </KitModal.Header>
        <KitModal.Body className="report_types">
          {kinds.map((kind) => (
            <button
              key={kind}
              type="button"
              className="button_icon trigger"
              aria-current={kind === this.props.reportType || undefined}
              onClick={() => this.triggerUpdate(kind)}
            >
              <SvgIcon iconName={getReportsTypeIconName(kind)!} altText={getAltTextForTypeIcon(kind)} />
            </button>
          ))}
        </KitModal.Body>
      </KitModal>
    );
  }
}

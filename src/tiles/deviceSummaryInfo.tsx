import { memo, type MouseEvent, type ReactNode } from 'react';
import type { SummaryEntry, SupportedDevice } from '../records/pluginRecord.ts';
import type { Device } from '../records/records.ts';
import { isForLink } from '../ui/tappable.ts';
import { CustomSummaryControlHost } from './customSummaryControlHost.tsx';
import { LockSummaryControl } from './lockSummaryControl.tsx';
import { getAvailableDeviceSummaryInfo, isShownIn } from './summaryEntry.ts';
import { SummaryRampButtons } from './summaryRampButtons.tsx';
import { SummarySwitchButton } from './summarySwitchButton.tsx';
import { SummaryValueCell } from './summaryValueCell.tsx';
import './deviceSummaryInfo.css';

export interface DeviceSummaryInfoProps {
  device: Device;
  /** "main": texts and values under the device's name; "side": the controls at the right. */
  position: 'main' | 'side';
  /** "True" on the device page, "False" in lists. */
  extendedViewTag?: string;
  statesLoaded: boolean;
  hasError: boolean;
  /** These two are looked up here; handed in, they tell when to look again. */
  supportedDevice?: SupportedDevice;
  capabilityCount?: number;
}

interface Shown {
  device: Device;
  summaryInfo: SummaryEntry;
  statesLoaded: boolean;
  hasError: boolean;
}

type Draw = (shown: Shown) => ReactNode;

const switchButton: Draw = ({ device, ...shown }) => <SummarySwitchButton deviceId={device.id} {...shown} />;
const valueCell: Draw = (shown) => <SummaryValueCell {...shown} />;

type Drawings = Partial<Record<SummaryEntry['DisplayType'], Draw>>;

const sideControls: Drawings = {
  Switch: switchButton,
  IconSwitch: switchButton,
  UpDownButtons: ({ device, summaryInfo, statesLoaded }) => (
    <SummaryRampButtons deviceId={device.id} summaryInfo={summaryInfo} statesLoaded={statesLoaded} />
  ),
  Lock: ({ device, statesLoaded }) => (
    <LockSummaryControl
      device={device}
      statesLoaded={statesLoaded}
      disabled={Boolean(device.config) && !device.config.isDevicePaired}
    />
  ),
  Custom: (shown) => <CustomSummaryControlHost {...shown} Control={shown.summaryInfo.CustomControlJsPage} />,
};

const mainTexts: Drawings = {
  Text: valueCell,
  Value: valueCell,
  Custom: (shown) => <CustomSummaryControlHost {...shown} Control={shown.summaryInfo.CustomTextJsPage} />,
};

/** A tap in here is for a control: it opens no page, even when the summary lies in a link. */
function keep(event: MouseEvent): void {
  if (isForLink(event)) return;
  event.stopPropagation();
  if (event.currentTarget.closest('a')) event.preventDefault();
}

/** What the device's plug-in lets its tile show and do. Values draw themselves anew without the tile. */
export const DeviceSummaryInfo = memo(function DeviceSummaryInfo(props: DeviceSummaryInfoProps) {
  const { device, position, extendedViewTag, statesLoaded, hasError } = props;
  const drawings = position === 'side' ? sideControls : mainTexts;
  const entries = getAvailableDeviceSummaryInfo(device).filter(
    (entry) => Object.hasOwn(drawings, entry.DisplayType) && isShownIn(entry, device, extendedViewTag),
  );
  if (entries.length === 0) return null;
  const drawn = entries.map((summaryInfo, index) => {
    const Drawn = drawings[summaryInfo.DisplayType]!;
    // A control must never act on the device that the tile showed before.
    return <Drawn key={`${device.id} ${index}`} {...{ device, summaryInfo, statesLoaded, hasError }} />;
  });
  return (
    <div className="info" onClick={keep}>
      {position === 'main' ? <table role="presentation">{drawn}</table> : drawn}
    </div>
  );
});

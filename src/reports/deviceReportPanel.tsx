import { CameraThumbnailStrip } from '../cameras/cameraThumbnailStrip.tsx';

export interface DeviceReportPanelProps {
  deviceId: string;
  isCamera?: boolean;
  useUtility?: boolean;
}

/** What the device has done lately. So far only cameras tell. */
export function DeviceReportPanel({ deviceId, isCamera }: DeviceReportPanelProps) {
  return isCamera ? <CameraThumbnailStrip deviceId={deviceId} /> : null;
}

/*
 * Shows the connection details of the central unit as rows of label and value, one page for the
 * cable and one for Wi-Fi. Each page picks its facts from the unit's settings in the store and
 * hands them to a shared component, which adds the connection status.
 */
import type { TextTag } from '../../config/laterTexts.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { FactRow } from '../../ui/lists/factRow.tsx';
import { useStore } from '../../ui/useHome.tsx';
import { NetworkSettingsPage } from '../pageShells.tsx';
import { getSignalStrengthTag, signalLevelOf } from './signalStrengthTag.ts';

/** Values by the tag of their label. */
type Facts = Partial<Record<TextTag, string>>;

function ConnectionDetails({ title, facts }: { title: string; facts: Facts }) {
  const status = useStore('shc', ({ connected }) =>
    connected ? 'ConnectionStatus.ConnectedTag' : 'ConnectionStatus.DisconnectedTag',
  );
  // Rows follow the order in which the facts were written. The status is spread in last, so it
  // stands at the end.
  return (
    <NetworkSettingsPage title={title}>
      {Object.entries({ ...facts, StatusTag: coreLocalise(status) }).map(([tag, value]) => (
        <FactRow key={tag} name={coreLocalise(tag)} isTopLevel>
          {value}
        </FactRow>
      ))}
    </NetworkSettingsPage>
  );
}

/**
 * While there are no settings yet, the empty object lets the pages take them apart without
 * throwing; the values are then undefined.
 */
const useSettings = () => useStore('shc', ({ settings }) => settings) ?? {};

export function CurrentConnectionDetailsPage() {
  const { macAddress, ipAddress } = useSettings();
  const facts: Facts = { MACTag: macAddress, IPTag: ipAddress };
  return <ConnectionDetails title="LAN" facts={facts} />;
}

export function WlanConnectedDetailsPage() {
  const { wifiActiveSsid, wifiMacAddress, wifiIpAddress, wifiSignalStrength } = useSettings();
  const facts: Facts = {
    SSIDTag: wifiActiveSsid,
    MACTag: wifiMacAddress,
    IPTag: wifiIpAddress,
    SignalStrength: coreLocalise(getSignalStrengthTag(signalLevelOf(wifiSignalStrength))),
  };
  return <ConnectionDetails title={wifiActiveSsid} facts={facts} />;
}

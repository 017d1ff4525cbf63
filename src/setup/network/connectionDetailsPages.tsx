import { coreLocalise } from '../../text/localisationHelpers.ts';
import { FactRow } from '../../ui/lists/factRow.tsx';
import { useStore } from '../../ui/useHome.tsx';
import { NetworkSettingsPage } from '../pageShells.tsx';
import { getSignalStrengthTag, signalLevelOf } from './signalStrengthTag.ts';

interface ConnectionDetailsProps {
  title: string;
  /** Values by the tag of their label. */
  facts: Record<string, string | undefined>;
}

function ConnectionDetails({ title, facts }: ConnectionDetailsProps) {
  const status = useStore('shc', ({ connected }) =>
    connected ? 'ConnectionStatus.ConnectedTag' : 'ConnectionStatus.DisconnectedTag',
  );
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

const useSettings = () => useStore('shc', ({ settings }) => settings) ?? {};

export function CurrentConnectionDetailsPage() {
  const { macAddress, ipAddress } = useSettings();
  const facts = { MACTag: macAddress, IPTag: ipAddress };
  return <ConnectionDetails title="LAN" facts={facts} />;
}

export function WlanConnectedDetailsPage() {
  const { wifiActiveSsid, wifiMacAddress, wifiIpAddress, wifiSignalStrength } = useSettings();
  const facts = {
    SSIDTag: wifiActiveSsid,
    MACTag: wifiMacAddress,
    IPTag: wifiIpAddress,
    SignalStrength: coreLocalise(getSignalStrengthTag(signalLevelOf(wifiSignalStrength))),
  };
  return <ConnectionDetails title={wifiActiveSsid} facts={facts} />;
}

import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ListItemMain } from '../../ui/lists/listItems.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { NetworkSettingsPage } from '../pageShells.tsx';
import { getSignalStrengthTag, signalLevelOf } from './signalStrengthTag.ts';

type Settings = Record<string, any>;

/** Labels with their values. */
type Facts = [tag: string, value: string | undefined][];

abstract class ConnectionDetailsPage extends StoreConnectedPage<
  {},
  { settings: Settings; connected: boolean }
> {
  constructor(props: {}) {
    super(props);
    this.connect('shc', ({ settings = {}, connected }) => ({ settings, connected }));
  }

  protected abstract title(settings: Settings): string;
  protected abstract facts(settings: Settings): Facts;

  override render() {
    const { settings, connected } = this.state;
    const facts: Facts = [
      ...this.facts(settings),
      [
        'StatusTag',
        coreLocalise(connected ? 'ConnectionStatus.ConnectedTag' : 'ConnectionStatus.DisconnectedTag'),
      ],
    ];
    return (
      <NetworkSettingsPage title={this.title(settings)}>
        {facts.map(([tag, value]) => (
          <ListItemMain key={tag} title={coreLocalise(tag)} isTopLevel>
            <p>{value}</p>
          </ListItemMain>
        ))}
      </NetworkSettingsPage>
    );
  }
}

export class CurrentConnectionDetailsPage extends ConnectionDetailsPage {
  protected override title(): string {
    return 'LAN';
  }

  protected override facts({ macAddress, ipAddress }: Settings): Facts {
    return [
      ['MACTag', macAddress],
      ['IPTag', ipAddress],
    ];
  }
}

export class WlanConnectedDetailsPage extends ConnectionDetailsPage {
  protected override title({ wifiActiveSsid }: Settings): string {
    return wifiActiveSsid;
  }

  protected override facts(settings: Settings): Facts {
    return [
      ['SSIDTag', settings.wifiActiveSsid],
      ['MACTag', settings.wifiMacAddress],
      ['IPTag', settings.wifiIpAddress],
      ['SignalStrength', coreLocalise(getSignalStrengthTag(signalLevelOf(settings.wifiSignalStrength)))],
    ];
  }
}

/*
 * Chooses what to show about the central unit's connection and which ways to change it are
 * offered. The page at the end follows the unit in the store and decides between an offline view,
 * a waiting animation, a cable view and a Wi-Fi view. These views share one frame and a small
 * button that navigates. Wherever a way leads into the Wi-Fi set-up, a check of this phone comes
 * first and may put a text in place of the button.
 */
import type { TextTag } from '../../config/laterTexts.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { isShcClassic, isShcQuorelOrVirtual } from '../../data/domain/currentShc.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { ListItemLink, ListItemPendingAnimation } from '../../ui/lists/listItems.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { SvgIcon } from '../../ui/svgIcon.tsx';
import { unbroken } from '../../ui/unbroken.tsx';
import { NetworkSettingsPage } from '../pageShells.tsx';
import { SetupText } from '../setupText.tsx';
import { canSetUpWifi } from '../wifi/bluetoothRoad.ts';
import { getSignalStrength } from '../wifi/signalStrengthIcon.ts';
import { ShcWait } from './shcWait.ts';
import { signalLevelOf } from './signalStrengthTag.ts';
import { wifiSetupLink } from './wifiSetupLink.ts';

const { connectedWired, connectedWireless, noInternetConnection } = staticConfig.generalStatic;

/**
 * Goes back to '/settings' by name, not to the page before, which may be a step of some network
 * change.
 */
function Overview({ picture, children }: { picture?: string; children: React.ReactNode }) {
  return (
    <NetworkSettingsPage
      title={coreLocalise('Settings.WlanConnected.Title')}
      goBack={() => NavigationHistoryCache.goBackTo('/settings')}
      iframeSrc={picture}
    >
      {children}
    </NetworkSettingsPage>
  );
}

/**
 * The quiet look is for the lesser of two ways.
 */
function Way({ tag, to, quiet }: { tag: TextTag; to: string; quiet?: boolean }) {
  return (
    <Button look={quiet ? 'secondary' : 'main'} onClick={() => NavigationHistoryCache.goTo(to)}>
      {unbroken(coreLocalise(tag))}
    </Button>
  );
}

/** Says at once when this phone cannot set up the Wi-Fi, not only some steps later. */
function WifiWay({ tag }: { tag: TextTag }) {
  return canSetUpWifi() ? (
    <Way tag={tag} to={wifiSetupLink()} />
  ) : (
    <SetupText tag="FTU.DeviceNotSupported.message" />
  );
}

/**
 * Leaves for '/reconnected' by itself as soon as the unit is connected. A classic unit gets only
 * the cable button, in the main look; for others the Wi-Fi comes first and the cable button turns
 * secondary.
 */
export function NoInternetConnectionPage() {
  return (
    <Overview picture={noInternetConnection}>
      <ShcWait until={({ connected }) => connected} next="/reconnected" />
      <SetupText tag="Settings.NoInternetConnection.Line1" />
      <SetupText tag="Settings.NoInternetConnection.Line2" />
      <SetupText tag="Settings.NoInternetConnection.Line3" />
      <div className="setup_buttons">
        {!isShcClassic() && <WifiWay tag="CONFIGURE_WIFI_CONNECTION" />}
        <Way tag="CONFIGURE_WIRED_CONNECTION" to="/connectToTheInternet" quiet={!isShcClassic()} />
      </div>
    </Overview>
  );
}

interface LanConnectedProps {
  /** The unit also knows a Wi-Fi network. */
  configAvailable?: boolean;
  /** A classic unit tells none. */
  inUseAdapter?: string;
}

/**
 * Three cases. Without an adapter there is only the link to the details. With 'eth' and no known
 * Wi-Fi, the switch leads into the Wi-Fi set-up, if this phone can do it. With 'eth' and a known
 * Wi-Fi, the link to delete it appears, and the switch goes to '/wlanConfigured', which needs no
 * set-up and so no check of the phone.
 */
export function LanConnectedPage({ configAvailable, inUseAdapter }: LanConnectedProps) {
  return (
    <Overview picture={connectedWired}>
      <SetupText tag="Settings.WlanConnection.Line1" />
      <ListItemLink
        link="/currentConnectionDetails"
        title={coreLocalise('Settings.WlanConnection.Lan')}
        description={coreLocalise('ConnectionStatus.ConnectedTag')}
      />
      {configAvailable && (
        <ListItemLink
          link="/deleteWlanSettings"
          title={coreLocalise('Settings.WlanConnection.DeleteWlanSettings')}
        />
      )}
      {inUseAdapter && (
        <div className="setup_buttons">
          {configAvailable ? (
            <Way tag="Settings.WlanConnection.SwitchWlan" to="/wlanConfigured" />
          ) : (
            <WifiWay tag="Settings.WlanConnection.SwitchWlan" />
          )}
        </div>
      )}
    </Overview>
  );
}

export function WlanConnectedPage({ ssid, signalStrength }: { ssid?: string; signalStrength?: number }) {
  return (
    <Overview picture={connectedWireless}>
      <SetupText tag="Settings.WlanConnected.Line1" />
      <ListItemLink
        link="/wlanConnectedDetails"
        side={<SvgIcon iconName={getSignalStrength(signalLevelOf(signalStrength))} />}
        title={ssid}
        description={coreLocalise('ConnectionStatus.ConnectedTag')}
      />
      <div className="setup_buttons">
        <WifiWay tag="CHANGE_WIFI_NETWORK" />
        <Way tag="SWITCH_TO_LAN_CABLE" to="/switchToLan" quiet />
      </div>
    </Overview>
  );
}

interface State {
  connected?: boolean;
  settings?: Record<string, any>;
}

/** How the central unit is connected, and what can be done about it. */
export class ManageNetworkSettingsPage extends StoreConnectedPage<{}, State> {
  constructor(props: {}) {
    super(props);
    // Without settings nothing is handed on, not even whether the unit is connected.
    this.connect('shc', ({ connected, settings }) => settings && { connected, settings });
  }

  override render() {
    // The default covers the time before the settings are in the state.
    const { connected, settings = {} } = this.state;
    const { inUseAdapter, wifiActiveSsid, wifiIpAddress, wifiSignalStrength } = settings;
    // Comes before the adapter is looked at, since the settings may still name one while the unit
    // is offline.
    if (!connected) return <NoInternetConnectionPage />;
    // A modern unit tells it with its states, which come after the start.
    if (!inUseAdapter && isShcQuorelOrVirtual()) {
      return (
        <Overview>
          <ListItemPendingAnimation />
        </Overview>
      );
    }
    // Reached only by units other than those above. For them a missing adapter is no reason to
    // wait, and the cable view is shown without the means to switch.
    if (!inUseAdapter) return <LanConnectedPage />;
    if (inUseAdapter === 'wifi') {
      return <WlanConnectedPage ssid={wifiActiveSsid} signalStrength={wifiSignalStrength} />;
    }
    // A Wi-Fi network counts as known when the settings hold a Wi-Fi address: an address gives
    // true, an empty or missing one false. An adapter other than 'wifi' and 'eth' shows nothing.
    return inUseAdapter === 'eth' ? (
      <LanConnectedPage configAvailable={Boolean(wifiIpAddress)} inUseAdapter="eth" />
    ) : null;
  }
}

/*
 * Guides the user through a change of the unit's connection and shows how it ended. The
 * instruction pages for cable and known Wi-Fi contain a wait on the unit's state, which leads on
 * by itself once the connection or adapter is as wanted. The preparation page instead goes on by
 * its button, towards the Wi-Fi set-up. The outcome pages at the end are variants of one component
 * and differ in texts, picture and where they lead.
 */
import type { TextTag } from '../../config/laterTexts.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { escapeMarkup } from '../../text/escapeMarkup.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ListItemInfo, ListItemLink } from '../../ui/lists/listItems.tsx';
import { Markup } from '../../ui/markup.tsx';
import { useStore } from '../../ui/useHome.tsx';
import { FTUPage, NetworkSettingsPage } from '../pageShells.tsx';
import { SetupText } from '../setupText.tsx';
import { canSetUpWifi, useBluetoothPage } from '../wifi/bluetoothRoad.ts';
import { ShcWait } from './shcWait.ts';

const { connectedWireless, network, noInternetConnection, prepareWifi, updating } =
  staticConfig.generalStatic;

/** Before the Wi-Fi set-up over Bluetooth. */
export function PreparationPage() {
  // The button stays locked as long as there is no address to go to.
  const nextPage = useBluetoothPage('/configureWifi');
  return (
    <FTUPage
      fullBleed
      title={coreLocalise('FTU.Preparation.Title')}
      iframeSrc={prepareWifi}
      nextPageUrl={nextPage}
      nextButtonDisabled={!nextPage}
    >
      <SetupText tag="FTU.Preparation.Line1" />
      <SetupText tag="FTU.Preparation.Line2" />
    </FTUPage>
  );
}

/** Where there is no Bluetooth. */
export function ConfigureWifiPage() {
  return (
    <NetworkSettingsPage title={coreLocalise('Settings.ConfigureWifi.Title')}>
      <SetupText tag="Settings.ConfigureWifi.Line1" />
      <SetupText tag="Settings.ConfigureWifi.Line2" />
      <SetupText tag="Settings.ConfigureWifi.Line3" />
    </NetworkSettingsPage>
  );
}

export function ConnectToTheInternetPage() {
  // Waits for any connection at all, whichever adapter brings it.
  return (
    <NetworkSettingsPage title={coreLocalise('Settings.ConnectToTheInternet.Title')} iframeSrc={network}>
      <ShcWait until={({ connected }) => connected} next="/reconnected" />
      <SetupText tag="Settings.ConnectToTheInternet.Line1" />
      <SetupText tag="Settings.ConnectToTheInternet.Line2" />
      <SetupText tag="Settings.ConnectToTheInternet.Line3" />
    </NetworkSettingsPage>
  );
}

export function SwitchToLanPage() {
  // Waits for the adapter itself to change. Being connected would be no sign, as the unit may
  // still be online over Wi-Fi.
  return (
    <NetworkSettingsPage title={coreLocalise('Settings.SwitchToLan.Title')} iframeSrc={network}>
      <ShcWait until={({ settings }) => settings?.inUseAdapter === 'eth'} next="/switchedToLan" />
      <SetupText tag="Settings.SwitchToLan.Line1" />
      <SetupText tag="Settings.SwitchToLan.Line2" />
      <SetupText tag="Settings.SwitchToLan.Link" />
    </NetworkSettingsPage>
  );
}

/** The unit knows a Wi-Fi network and uses it as soon as the cable is out. */
export function WlanConfiguredPage() {
  const ssid = useStore('shc', ({ settings }) => settings?.wifiActiveSsid);
  // The text is rendered as markup, so the network's name is escaped before it goes in. It is put
  // in by a function because a plain replacement string gives '$' patterns a meaning: a network
  // called "Cafe$&" would then show the placeholder again in place of "$&".
  const text = coreLocalise('Settings.WlanConfigured.Line2');
  return (
    <NetworkSettingsPage title={coreLocalise('Settings.WlanConfigured.Title')} iframeSrc={connectedWireless}>
      <ShcWait until={({ settings }) => settings?.inUseAdapter === 'wifi'} next="/manageNetworkSettings" />
      <SetupText tag="Settings.WlanConfigured.Line1" />
      <ListItemInfo className="setup_text">
        {/* Anybody can name a network. */}
        <Markup text={text.replace('{WLAN_NAME}', () => escapeMarkup(ssid))} />
      </ListItemInfo>
      {canSetUpWifi() && (
        <ListItemLink link="/preparation" title={coreLocalise('Settings.WlanConfigured.Link')} />
      )}
    </NetworkSettingsPage>
  );
}

/**
 * Only title, text and picture are required.
 */
interface OutcomeProps {
  /** Of the title. */
  tag: TextTag;
  text: TextTag;
  picture: string;
  button?: TextTag;
  next?: string;
  /**
   * Without it the back button is disabled, so that the user doesn't return into a change that is
   * already done.
   */
  hasWayBack?: boolean;
}

function Outcome(props: OutcomeProps) {
  // What is left out leads back to the network overview, with the matching caption on the button.
  const { tag, text, picture, button = 'BACK_TO_OVERVIEW', next = '/manageNetworkSettings' } = props;
  return (
    <FTUPage
      fullBleed
      title={coreLocalise(tag)}
      disableBackButton={!props.hasWayBack}
      iframeSrc={picture}
      continueButtonText={coreLocalise(button)}
      handleNext={() => NavigationHistoryCache.giveWayTo(next)}
    >
      <SetupText tag={text} />
    </FTUPage>
  );
}

/**
 * The one outcome that sets its own caption, leads to '/home' and keeps the back button.
 */
export const ReconnectedPage = () => (
  <Outcome
    tag="Settings.Reconnected.Title"
    text="Settings.Reconnected.ShcBackOnline"
    picture={updating}
    button="Settings.Reconnected.Button"
    next="/home"
    hasWayBack
  />
);

/**
 * Relies on the defaults, so its button returns to '/manageNetworkSettings'.
 */
export const ConnectedToTheInternetPage = () => (
  <Outcome
    tag="Settings.ConnectedToTheInternet.Title"
    text="Settings.ConnectedToTheInternet.Line1"
    picture={connectedWireless}
  />
);

export const SwitchedToLanPage = () => (
  <Outcome tag="Settings.SwitchedToLan.Title" text="Settings.SwitchedToLan.Line1" picture={updating} />
);

export const WlanSettingsDeletedPage = () => (
  <Outcome
    tag="Settings.WlanSettingsDeleted.Title"
    text="Settings.WlanSettingsDeleted.Line1"
    picture={noInternetConnection}
  />
);

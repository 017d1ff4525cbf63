/*
 * Draws the pages that guide the user through choosing a unit, powering it and joining it to the
 * network. The pages keep no state of their own: each names its successor as nextPageUrl or in the
 * handler of a button or link, so the order of the steps lies in these paths and a changed route
 * has to be changed here too. The road forks by the chosen kind of unit, by phone or browser, and
 * by whether the phone can set up Wi-Fi. Two steps also act on the ftu store: the choice of a unit
 * is noted there, and the polling for Wi-Fi networks is started.
 */
import { type ReactNode, useEffect } from 'react';
import type { TextTag } from '../config/laterTexts.ts';
import { staticConfig } from '../config/staticConfig.ts';
import { actions } from '../data/stores/actionSets.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { isMobile } from '../signIn/environmentChecks.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { Button } from '../ui/button.tsx';
import { ListItemLink } from '../ui/lists/listItems.tsx';
import { unbroken } from '../ui/unbroken.tsx';
import { FTUPage } from './pageShells.tsx';
import { SetupSteps, SetupText } from './setupText.tsx';
import { canSetUpWifi } from './wifi/bluetoothRoad.ts';
import './instructionPages.css';

const { generalStatic } = staticConfig;

interface ChoiceProps {
  picture: string;
  /**
   * NetworkConnection gives none, and then no heading is drawn.
   */
  title?: TextTag;
  button: TextTag;
  onChoose: () => void;
}

function Choice({ picture, title, button, onChoose }: ChoiceProps) {
  return (
    <section className="setup_choice">
      <img src={picture} alt="" />
      {title && <h2>{coreLocalise(title)}</h2>}
      <Button look="secondary" onClick={onChoose}>
        {unbroken(coreLocalise(button))}
      </Button>
    </section>
  );
}

export function SelectShc() {
  const { SHC_TYPE, productImageShcQ, productImageShcC } = generalStatic;
  // Runs while the page is drawn, so it must hand back a handler: navigating here directly would
  // leave the page at once. The kind is passed to the ftu store before the page changes, which
  // also clears the PINs remembered there, so that a unit's PIN can be taken over afresh.
  const choose = (kind: string, path: string) => () => {
    actions.selectShc(kind);
    NavigationHistoryCache.goTo(path);
  };
  return (
    <FTUPage title={coreLocalise('FTU.SelectShc.Title')}>
      <Choice
        picture={productImageShcQ}
        title="FTU.SelectShc.HalvexTitle"
        button="FTU.SelectShc.StartSetup"
        onChoose={choose(SHC_TYPE.QUOREL, '/firstTimeUse/stackingModules')}
      />
      <Choice
        picture={productImageShcC}
        title="FTU.SelectShc.ClassicTitle"
        button="FTU.SelectShc.StartSetup"
        onChoose={choose(SHC_TYPE.CLASSIC, '/installation')}
      />
      <SetupText tag="FTU.SelectShc.BuyLink" />
    </FTUPage>
  );
}

/**
 * Follows the choice of SHC_TYPE.QUOREL; the classic kind goes to /installation instead.
 */
export function StackingModules() {
  return (
    <FTUPage
      fullBleed
      title={coreLocalise('FTU.StackingModules.Title')}
      iframeSrc={generalStatic.stackingModules}
      nextPageUrl="/firstTimeUse/powerAndInternet"
    >
      <SetupText tag="FTU.StackingModules.Line1" />
      <SetupText tag="FTU.StackingModules.ShowMe" />
    </FTUPage>
  );
}

/**
 * A browser skips the question that NetworkConnection asks and goes on with the cable.
 */
export function PowerAndInternet() {
  return (
    <FTUPage
      fullBleed
      title={coreLocalise('FTU.Power.Title')}
      iframeSrc={generalStatic.powerAnimation}
      // Only a phone can set up the unit's Wi-Fi.
      nextPageUrl={isMobile() ? '/firstTimeUse/networkConnection' : '/firstTimeUse/localNetwork'}
    >
      <SetupText tag="FTU.Power.Line1" />
    </FTUPage>
  );
}

/**
 * Asks whether the unit gets a cable or Wi-Fi. Where canSetUpWifi() says no, a notice takes the
 * place of the Wi-Fi choice, and the cable stays as the way on.
 */
export function NetworkConnection() {
  const open = (path: string) => () => NavigationHistoryCache.goTo(path);
  return (
    <FTUPage title={coreLocalise('FTU.NetworkConnection.Title')}>
      <SetupText tag="FTU.NetworkConnection.Description" />
      {canSetUpWifi() ? (
        <Choice
          picture={generalStatic.noLanCable}
          button="CableNotIncluded"
          onChoose={open('/firstTimeUse/wlanSetupInstructions')}
        />
      ) : (
        <SetupText tag="FTU.DeviceNotSupported.message" />
      )}
      <Choice
        picture={generalStatic.lanCable}
        button="CableIncluded"
        onChoose={open('/firstTimeUse/localNetwork')}
      />
      <SetupText tag="FTU.NetworkConnection.Link" />
    </FTUPage>
  );
}

export function LocalNetwork() {
  return (
    <FTUPage
      fullBleed
      title={coreLocalise('FTU.LocalNetwork.Title')}
      iframeSrc={generalStatic.localNetwork}
      nextPageUrl="/firstTimeUse/powerAndConnected"
    >
      <SetupText tag="FTU.LocalNetwork.Line1" />
    </FTUPage>
  );
}

/**
 * The frame that the phone and the browser step share, so that both lead to the same next page.
 * The address of the animation is looked up like a text and can therefore differ by language.
 */
function PowerCableStep({ children }: { children: ReactNode }) {
  return (
    <FTUPage
      fullBleed
      title={coreLocalise('FTU.ConnectPowerCable.Title')}
      iframeSrc={coreLocalise('FTU.ConnectPowerCable.iframeResource')}
      nextPageUrl="/firstTimeUse/settingUpNetwork"
    >
      {children}
    </FTUPage>
  );
}

export const ConnectPowerCable = () => (
  <PowerCableStep>
    <SetupText tag="FTU.ConnectPowerCable.Line1" />
  </PowerCableStep>
);

/** The same in a browser, which can't look for the unit. */
export const ConnectPowerCableWeb = () => (
  <PowerCableStep>
    <SetupSteps tags={['FTU.ConnectPowerCableWeb.Line1', 'FTU.ConnectPowerCableWeb.Line2']} />
    <SetupText tag="FTU.DidntWork" />
  </PowerCableStep>
);

export function SettingUpNetwork() {
  // An effect, because starting the polling changes a store, which must not happen during drawing.
  // The empty list makes it run once per mount. No clean-up is returned, so the polling outlives
  // this page: the ftu store repeats it until the unit answers with a list, even an empty one, or
  // until it is ended.
  useEffect(() => {
    if (isMobile()) actions.startWifiNetworksPolling();
  }, []);
  return (
    <FTUPage
      fullBleed
      title={coreLocalise('FTU.SettingUpNetwork.Title')}
      iframeSrc={coreLocalise('FTU.SettingUpNetwork.iframeResource')}
      nextPageUrl={isMobile() ? '/firstTimeUse/connectToCentralUnit' : '/firstTimeUse/setupWlanWeb'}
    >
      <SetupText tag="FTU.SettingUpNetwork.Line1" />
      <ListItemLink
        link="/firstTimeUse/connectLanCable"
        title={coreLocalise('FTU.SettingUpNetwork.SetupWired')}
      />
      <ListItemLink
        link="/firstTimeUse/skipNetworkSetup"
        title={coreLocalise('FTU.SettingUpNetwork.AlreadyConnected')}
      />
    </FTUPage>
  );
}

/**
 * A side road that leads back to SettingUpNetwork. Mounted anew, that page starts the polling
 * again on a phone, and the ftu store then drops what an earlier poll still brings.
 */
export function ConnectLanCable() {
  return (
    <FTUPage
      fullBleed
      title={coreLocalise('FTU.ConnectLANCable.Title')}
      iframeSrc={generalStatic.network}
      nextPageUrl="/firstTimeUse/settingUpNetwork"
    >
      <SetupSteps tags={['FTU.ConnectLANCable.Line1', 'FTU.ConnectLANCable.Line2']} />
      <SetupText tag="FTU.DidntWork" />
    </FTUPage>
  );
}

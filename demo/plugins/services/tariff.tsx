/*
 * Makes the record of a plug-in with a page of advice, a settings page and a page of welcome. The
 * advice serves two places in the record. The settings keep the chosen hour in a module variable,
 * so it lasts from one opening to the next but not beyond a new load of the module.
 */
import { useState } from 'react';
import type { Exported, PluginRecord } from '../../../src/records/pluginRecord.ts';
import { components, core } from '../parts/host.ts';
import { wording } from '../parts/wording.ts';

const localization = wording({
  Name: ['Tariff advice', 'Tarifberatung'],
  Description: [
    'Finds out when electricity is cheap for you.',
    'Findet heraus, wann Strom für Sie günstig ist.',
  ],
  Explanation: [
    'Run washing machine and dishwasher at night: the night tariff is a third cheaper.',
    'Starten Sie Wasch- und Spülmaschine nachts: Der Nachttarif ist ein Drittel günstiger.',
  ],
  NightBegins: ['The night tariff begins at', 'Der Nachttarif beginnt um'],
  Welcome: [
    'Our first tip: look up when your night tariff begins. It is on your bill.',
    'Unser erster Rat: Sehen Sie nach, wann Ihr Nachttarif beginnt. Es steht auf Ihrer Rechnung.',
  ],
  GoOn: ['Got it', 'Verstanden'],
});

const { BasicElements, RadioButtonList } = components;

/**
 * Has to be one of the values listed in `items` below, or no button would be selected at first.
 */
let begin = '22:00';

function TariffSettings() {
  const [selected, select] = useState(begin);
  return (
    <RadioButtonList
      title={core.localize('NightBegins')}
      propertyName="begin"
      selected={selected}
      items={['21:00', '22:00', '23:00'].map((value) => ({ value, label: value }))}
      onChange={({ value }) => {
        // The variable keeps the choice for the next opening, and the React state moves the
        // selection now.
        begin = value;
        select(value);
      }}
    />
  );
}

const TariffPage = () => (
  <BasicElements.ListItemInfo>{core.localize('Explanation')}</BasicElements.ListItemInfo>
);

/** Follows the installation. */
const WelcomePage = () => (
  <BasicElements.FullbleedContainer
    buttonText={core.localize('GoOn')}
    onButtonClick={() => core.links.goBack()}
  >
    <BasicElements.PageHeader title={core.localize('Name')} />
    <BasicElements.MainContentFrame>
      <BasicElements.ListItemInfo>{core.localize('Welcome')}</BasicElements.ListItemInfo>
    </BasicElements.MainContentFrame>
  </BasicElements.FullbleedContainer>
);

/**
 * `JsPageName` must match a key of `JsPages`, as the welcome page is found by that name. The text
 * tag 'Welcome' is a separate thing that merely reads the same.
 */
export const tariffService = (): Exported<PluginRecord> => ({
  localization,
  ProductType: 'DemoTariff.ORX',
  AppName: 'Name',
  Description: 'Description',
  PresentationAsset: 'service-GR_Icons_Device_meter.html',
  PostInclude: { Content: [{ JsPageName: 'Welcome' }] },
  JsPages: { Welcome: WelcomePage },
  Info: {
    CustomUiJsPage: TariffPage,
    ServiceDetailsCustomUiJsPage: TariffPage,
    SettingsCustomUiJsPage: TariffSettings,
  },
});

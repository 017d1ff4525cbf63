import { core } from '../parts/host.ts';
import { wording } from '../parts/wording.ts';

const localization = wording({
  Name: ['Tariff advice', 'Tarifberatung'],
  Description: [
    'Finds out when electricity is cheap for you.',
    'Findet heraus, wann Strom für Sie günstig ist.',
  ],
  Explanation: [
    'Run washing machine and dishwasher after 10 p.m.: the night tariff is a third cheaper.',
    'Starten Sie Wasch- und Spülmaschine nach 22 Uhr: Der Nachttarif ist ein Drittel günstiger.',
  ],
});

const TariffPage = () => <p>{core.localize('Explanation')}</p>;

export const tariffService = {
  localization,
  ProductType: 'DemoTariff.ORX',
  AppName: 'Name',
  Description: 'Description',
  Info: { CustomUiJsPage: TariffPage },
};

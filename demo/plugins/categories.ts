/*
 * Builds the category records of the demo home, one exported function per category. Each function
 * hands an id and a compact description to `category`, which splits it into two halves of a
 * record: the bilingual wording, and the fields that refer to this wording by key. The status
 * lines declared near the top are shared between categories and are copied by spreading where one
 * needs a variation. No record is built until an exported function is called, and each call builds
 * a new one.
 */
import type { CategoryRecord, StatusOption } from '../../src/records/categoryRecord.ts';
import type { Exported } from '../../src/records/pluginRecord.ts';
import { AlarmSummary } from './alarms.tsx';
import { MusicDisplay, MusicSummary } from './music.tsx';
import { type Words, wording } from './parts/wording.ts';

type Bilingual = readonly [english: string, german: string];
/**
 * A status option together with its heading. `category` moves the title into the wording and
 * leaves only the rest in the record's options.
 */
interface Line extends StatusOption {
  title: Bilingual;
}

interface Category {
  name: Bilingual;
  icon: string;
  /** What an empty section says. */
  empty: Bilingual;
  /** Above its devices, where these are called otherwise. */
  devices?: Bilingual;
  /** Above the devices that stand apart from the others. */
  second?: Bilingual;
  /** The first one is the default. */
  status?: Record<string, Line>;
  /** Of components of its own. */
  words?: Words;
  /**
   * Spread last over the finished record, so it replaces whole fields and doesn't merge them.
   * `StatusOptions` given here would drop those derived from `status`.
   */
  more?: Partial<CategoryRecord>;
}

const active: Line = { type: 'ActiveDevices', title: ['What is on', 'Was eingeschaltet ist'] };
/**
 * Keeps the type 'ActiveDevices' and changes only the heading, for things that are open and not
 * switched on.
 */
const open: Line = { ...active, title: ['What is open', 'Was offen ist'] };
const latest: Line = { type: 'LastActivity', title: ['Latest activity', 'Letzte Aktivität'] };
const one: Line = { type: 'Device', title: ['One device', 'Ein Gerät'] };
const weatherStation = 'OutdoorModule';
/**
 * The rest parameter collects the names in the order given. `NonNullable` is needed because the
 * optional property's type may include undefined, which a rest parameter can't have.
 */
const warnings = (...warningList: NonNullable<StatusOption['warningList']>): Line => ({
  type: 'Warnings',
  title: ['Warnings', 'Warnungen'],
  warningList,
});

/**
 * Keys of status titles are put together from the id and the option's key: 'ClimateId' with
 * 'Outside' gives 'ClimateIdOutsideTitle'. In the wording, later entries win, so `words` can
 * replace a standard text by using its key.
 */
function category(id: string, given: Category): Exported<CategoryRecord> {
  // The default applies only where `status` is left out. An empty object would pass through and
  // leave `Default` undefined.
  const { name, icon, empty, second, status = { ActiveDevices: active }, words, more } = given;
  const devices = given.devices ?? ['Devices', 'Geräte'];
  // These pairs are used twice, for the titles and for the options, so both stay under the same
  // key. The order of writing matters: the first key becomes the default. A key that looks like a
  // whole number would move to the front, whatever its place.
  const options = Object.entries(status);
  return {
    localization: wording({
      [id]: name,
      DevicesTitle: devices,
      ...(second && { DevicesTitle2: second }),
      EmptyTitle: ['Nothing here yet', 'Hier ist noch nichts'],
      EmptyText: empty,
      AllHidden: ['All devices are hidden.', 'Alle Geräte sind ausgeblendet.'],
      NoScenarios: ['No rules yet', 'Noch keine Regeln'],
      AllScenariosHidden: [
        'No rule is shown here. Choose some with the pencil.',
        'Hier steht noch keine Regel. Mit dem Stift wählen Sie welche aus.',
      ],
      [`${id}DeviceTitle`]: devices,
      ...Object.fromEntries(options.map(([key, { title }]) => [`${id}${key}Title`, title])),
      ...words,
    }),
    CategoryId: id,
    Icon: `GR_Icons_Device_${icon}`,
    DevicesTitle: 'DevicesTitle',
    DevicesTitle2: second && 'DevicesTitle2',
    EmptyState: {
      Title: 'EmptyTitle',
      Description: 'EmptyText',
      AllDevicesHiddenDescription: 'AllHidden',
      ScenariosDescription: 'NoScenarios',
      AllScenariosHiddenDescription: 'AllScenariosHidden',
    },
    StatusOptions: {
      Default: Object.keys(status)[0],
      Options: Object.fromEntries(options.map(([key, { title: _title, ...option }]) => [key, option])),
    },
    ...more,
  };
}

export const lighting = () =>
  category('LightingId', {
    name: ['Light', 'Licht'],
    icon: 'lamp',
    empty: ['Add a lamp to see it here.', 'Fügen Sie eine Lampe hinzu, um sie hier zu sehen.'],
    status: { ActiveDevices: active, LastActivity: latest, Device: one },
  });

/**
 * Since `second` is given, both the text and the reference 'DevicesTitle2' exist; without it, the
 * text is left out and the field is undefined. The default is 'Warnings'. `one` is copied before
 * it gets its `include` list, so the other categories keep it without one.
 */
export const climate = () =>
  category('ClimateId', {
    name: ['Climate', 'Klima'],
    icon: 'heating',
    empty: ['Add a thermostat to see your rooms here.', 'Fügen Sie einen Thermostat hinzu.'],
    second: ['Sensors and more', 'Sensoren und mehr'],
    status: {
      Warnings: warnings('FrostWarning', 'MoldWarning', 'CO2Warning'),
      Outside: {
        type: 'DeviceStatus',
        title: ['Outside temperature', 'Außentemperatur'],
        device: weatherStation,
        tag: 'OutdoorTemperatureTag',
      },
      LastActivity: latest,
      Device: { ...one, include: ['VRCC', weatherStation] },
    },
  });

export const doors = () =>
  category('DoorsId', {
    name: ['Doors and windows', 'Türen und Fenster'],
    icon: 'door',
    empty: ['Add a window sensor to see it here.', 'Fügen Sie einen Fenstersensor hinzu.'],
    status: { ActiveDevices: open, LastActivity: latest, Device: one },
  });

/**
 * 'SunriseSunset' comes first and is therefore the default. Its sensor is also named in `exclude`
 * of the second option, on a copy, so that `open` stays as the doors use it.
 */
export const outside = () =>
  category('OutsideId', {
    name: ['Shutters and garden', 'Rollläden und Garten'],
    icon: 'shutter',
    empty: ['Add a shutter control to see it here.', 'Fügen Sie eine Rollladensteuerung hinzu.'],
    status: {
      SunriseSunset: {
        type: 'DeviceStatus',
        title: ['Sunrise and sunset', 'Sonnenauf- und -untergang'],
        device: 'SunriseSunsetSensor',
        service: true,
        tag: 'SunriseSunsetTag',
      },
      ActiveDevices: { ...open, exclude: ['SunriseSunsetSensor'] },
    },
  });

/**
 * The keys 'Smoke' and 'Water' go into the wording as they are, without the id in front.
 */
export const security = () =>
  category('SecurityId', {
    name: ['Security', 'Sicherheit'],
    icon: 'shield',
    empty: ['Add a camera or a smoke detector.', 'Fügen Sie eine Kamera oder einen Rauchmelder hinzu.'],
    second: ['Cameras', 'Kameras'],
    status: { LastActivity: latest },
    words: { Smoke: ['Smoke!', 'Rauch!'], Water: ['Water!', 'Wasser!'] },
    more: { IsCameraModule: true, CustomSummary: AlarmSummary },
  });

export const household = () =>
  category('HouseholdId', {
    name: ['Household', 'Haushalt'],
    icon: 'washing_machine',
    empty: ['Add an appliance to see it here.', 'Fügen Sie ein Haushaltsgerät hinzu.'],
    status: { ActiveDevices: active, Device: one },
  });

/**
 * No `status` here, so the fallback applies: a single option 'ActiveDevices', whose heading is
 * stored under 'EntertainmentIdActiveDevicesTitle'.
 */
export const entertainment = () =>
  category('EntertainmentId', {
    name: ['Entertainment', 'Unterhaltung'],
    icon: 'speaker',
    empty: ['Add a speaker to see it here.', 'Fügen Sie einen Lautsprecher hinzu.'],
    more: { Hidden: true, CustomSummary: MusicSummary, CustomDisplay: MusicDisplay },
  });

export const energy = () =>
  category('EnergyId', {
    name: ['Energy', 'Energie'],
    icon: 'meter',
    empty: ['Add a meter to see what you use.', 'Fügen Sie einen Zähler hinzu.'],
    second: ['Report', 'Bericht'],
    status: {
      Aggregate: {
        type: 'Aggregate',
        title: ['Power now', 'Leistung jetzt'],
        tag: 'EnergyAggregateTag',
        capabilities: { positive: ['PowerConsumptionSensor'] },
        states: ['powerConsumption'],
      },
    },
    more: { IsEnergyModule: true },
  });

export const states = () =>
  category('StatesId', {
    name: ['States', 'Zustände'],
    icon: 'state',
    devices: ['Your states', 'Ihre Zustände'],
    empty: ['States help your rules to decide.', 'Zustände helfen Ihren Regeln bei der Entscheidung.'],
    status: {
      MyStatesSummary: { type: 'MyStatesSummary', title: ['At home', 'Zu Hause'] },
      Device: one,
    },
  });

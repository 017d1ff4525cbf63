import { deviceVocabulary } from '../../../src/config/deviceVocabulary.ts';
import { inclusionVocabulary } from '../../../src/config/inclusionVocabulary.ts';
import type { Introduction } from '../../../src/records/inclusionDeclarations.ts';
import type {
  Exported,
  InfoProperty,
  PluginRecord,
  SupportedDevice,
} from '../../../src/records/pluginRecord.ts';
import type { Capability } from './capabilities.ts';
import { declaredReports, type Report } from './reports.ts';
import { valueTexts } from './valueTexts.ts';
import { type Words, wording } from './wording.ts';

const { PRODUCT_TYPE, SHC_TYPE } = deviceVocabulary;

export interface Entry {
  uid: string;
  name: readonly [english: string, german: string];
  icon: string;
  uses: SupportedDevice['TypeCategories'];
  capabilities?: Capability[];
  reports?: Report[];
  /** Lines of the tile that belong to no capability of rules. */
  summary?: SupportedDevice['DeviceSummary'];
  /** Facts for the info page, after those that all devices have. */
  facts?: InfoProperty[];
  /** Capability types that count per tariff. */
  perTariff?: string[];
  /** Members of the supported device that only this kind has. */
  more?: Partial<SupportedDevice>;
}

/** What kinds of devices may have in common. */
export type Kind = Omit<Entry, 'uid' | 'name'>;

interface Family {
  name: readonly [string, string];
  product: string;
  type?: PluginRecord['Type'];
  category?: string;
  devices: [Entry, ...Entry[]];
  words?: Words;
  /** Nothing needs to be said before it is added. */
  withoutIntro?: boolean;
  more?: Exported<PluginRecord>;
}

/** What the app shows before a device is added. */
const introduction = (icon: string, withoutIntro = false): Introduction => ({
  Image: `device-${icon}.svg`,
  Intro: withoutIntro ? undefined : { HtmlTag: 'Introduction' },
});

const model: InfoProperty = {
  DisplayName: 'Model',
  PropertySource: 'DeviceProperties',
  PropertyName: 'type',
};

function supportedDevice(uid: string, entry: Entry, tag: string, withoutIntro?: boolean): SupportedDevice {
  const { icon, uses, capabilities = [], reports = [], perTariff, summary = [], facts = [], more } = entry;
  const summaries = capabilities.flatMap(({ summary }) => (summary ? [summary] : []));
  return {
    DeviceUid: uid,
    Description: tag,
    PluralDescription: tag,
    Icon: `GR_Icons_Device_${icon}`,
    ...introduction(icon, withoutIntro),
    TypeCategories: uses,
    DeviceSummary: [...summaries, ...summary],
    DeviceInfo: { HelpLink: '{helpUrl}devices', Properties: [model, ...facts] },
    InteractionCapabilities: capabilities.flatMap(({ interaction }) => (interaction ? [interaction] : [])),
    ActionMapping: capabilities.flatMap(({ actions }) => (actions ? [actions] : [])),
    Reports: declaredReports(reports, perTariff),
    ...valueTexts(capabilities),
    ...more,
  };
}

/** The maker's own devices stand under another product on a classic unit. */
export const uidsOf = (uid: string) =>
  uid.startsWith(PRODUCT_TYPE.WENRA_DEVICES)
    ? [uid, uid.replace(PRODUCT_TYPE.WENRA_DEVICES, PRODUCT_TYPE.CORE)]
    : [uid];

/** A plug-in for a family of devices, from the few things that tell them apart. */
export function devicePlugin(family: Family): Exported<PluginRecord> {
  const { name, product, type = 'Device', category, devices, words, withoutIntro, more } = family;
  const tagOf = (index: number) => `Device${index}`;
  return {
    localization: wording(
      { Family: name, ...Object.fromEntries(devices.map((entry, index) => [tagOf(index), entry.name])) },
      ...devices.flatMap(({ capabilities = [], reports = [] }) =>
        [...capabilities, ...reports].map((part) => part.words),
      ),
      words ?? {},
    ),
    SHCSupported: Object.values(SHC_TYPE),
    Type: type,
    ProductType: product,
    AppName: 'Family',
    Description: 'Family',
    PluralDescription: 'Family',
    DeviceManufacturer: 'Manufacturer',
    Logo: 'wenra.svg',
    ...introduction(devices[0].icon, withoutIntro),
    PreDetection: { TimeOutPredetectHtmlTag: 'NothingFound' },
    Layer: product === PRODUCT_TYPE.WENRA_DEVICES ? inclusionVocabulary.LAYER_TYPE.ZELVIO : undefined,
    DeviceCategories: category ? [category] : [],
    SupportedDevices: devices.flatMap((entry, index) =>
      uidsOf(entry.uid).map((uid) => supportedDevice(uid, entry, tagOf(index), withoutIntro)),
    ),
    ...more,
  };
}

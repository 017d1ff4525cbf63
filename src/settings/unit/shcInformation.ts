/*
 * Turns the flat settings of the central unit into titled lines for display. Each fact goes
 * through a small collector that drops values without content and localises the title; a variant
 * of it also drops the fact on a virtual unit. The order of the calls is the order of the rows.
 * Which kind of unit it is comes from the current unit and not from the settings passed in, so
 * both have to belong together.
 */
import { isNil } from 'es-toolkit';
import type { TextTag } from '../../config/laterTexts.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { isShcClassic, isShcVirtual } from '../../data/domain/currentShc.ts';
import { toShcTimeString } from '../../data/domain/shcTimeHelpers.ts';
import { coreLocalise, formatDecimal } from '../../text/localisationHelpers.ts';
import type { ShcSettings } from './shcSettings.ts';

interface Fact {
  title: string;
  lines: string[];
}

const { SHC_CLASSIC_HARDWARE_SPECS, SHC_QUOREL_HARDWARE_SPECS } = staticConfig.generalStatic;

/** Nothing while it isn't known which modules the unit has. */
function kindTag({ zelvioLayerAttached }: ShcSettings): TextTag | undefined {
  if (isShcVirtual()) return 'VirtualShcTag';
  if (isShcClassic()) return 'ZelvioClassicTag';
  // False is an answer here and gives 'BaseLayer'; null and undefined are not, and lead to no row
  // at all.
  if (isNil(zelvioLayerAttached)) return undefined;
  return zelvioLayerAttached ? 'BaseLayerWithZelvioLayer' : 'BaseLayer';
}

const percent = (value: unknown): string => `${formatDecimal(Number(value))}%`;

/**
 * The share is a percentage of the total. With 50 and 512 the middle number is Math.round(0.5 *
 * 512) = 256, which reads "50.00% (256 of 512 MB)" in the English text.
 */
const usage = (share: unknown, total: number): string =>
  coreLocalise('UsageDescriptionTag')
    .replace('{usage}', percent(share))
    .replace('{used}', String(Math.round((Number(share) / 100) * total)))
    .replace('{total}', String(total));

/**
 * A stick known to be absent still gets a line saying so, while an unknown one gets none. The
 * result can thus be an empty list.
 */
const dongle = (tag: TextTag, attached: unknown): string[] =>
  isNil(attached)
    ? []
    : [coreLocalise(tag).replace('{installed}', coreLocalise(attached ? 'Installed' : 'NotInstalled'))];

/** What the central unit tells about itself, as far as it does. */
export function getSystemInformation(settings: ShcSettings | undefined): Fact[] {
  if (!settings) return [];
  const facts: Fact[] = [];
  /** The words are only asked for a value that is there: nothing, 0 and false have none. */
  const add = (tag: TextTag, value: unknown, inWords: (value: any) => string | string[] = String) => {
    // `flat` brings a single string and a list into the same shape. An empty list is truthy and
    // passes the first check, so the length has to be checked as well, or a title without lines
    // would appear.
    const lines = value ? [inWords(value)].flat() : [];
    if (lines.length > 0) facts.push({ title: coreLocalise(tag), lines });
  };
  const addUnlessVirtual: typeof add = (...fact) => {
    if (!isShcVirtual()) add(...fact);
  };
  // A virtual unit is not classic and is therefore measured against the second set of figures.
  const { RAM, DISK } = isShcClassic() ? SHC_CLASSIC_HARDWARE_SPECS : SHC_QUOREL_HARDWARE_SPECS;

  add('shcTypeTag', kindTag(settings), coreLocalise);
  add('SerialNumber', settings.serialNumber);
  addUnlessVirtual('HostNameTag', settings.hostname);
  add('LastRebootTag', settings.lastReboot, toShcTimeString);
  addUnlessVirtual(
    'UsbPortTag',
    [...dongle('TarnWave', settings.tarnwaveAvailable), ...dongle('Mbus', settings.mbusAvailable)],
    (lines) => lines,
  );
  addUnlessVirtual('IpAddressTag', settings.ipAddress);
  addUnlessVirtual('LanMacAddressTag', settings.macAddress);
  add('CPUTag', settings.cpu, percent);
  add('MemoryUsageTag', settings.memory, (share) => usage(share, RAM));
  add('DiskUsageTag', settings.diskUsage, (share) => usage(share, DISK));
  add('ConfigVersionTag', settings.configVersion);
  addUnlessVirtual('HardwareVersionTag', settings.hardware);
  // The firmware decides whether the row exists, and the software is appended if there is one:
  // '1.2' and '79' become '1.2 - 79'.
  add('SoftwareVersionTag', settings.firmware, () =>
    [settings.firmware, settings.software].filter(Boolean).join(' - '),
  );
  return facts;
}

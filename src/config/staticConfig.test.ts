/*
 * Holds the assembled configuration against rules that span several records: unique error numbers,
 * addresses that join, wording behind tags, time zones that agree and files behind named pictures.
 * Most cases are taken from the records themselves, so a new error, path, language or time zone is
 * checked without a change here. The last test reads below `public` relative to the working
 * directory, so the run has to start at the project's root.
 */
import { existsSync, readFileSync } from 'node:fs';
import { describe, expect, test } from 'vitest';
import { staticConfig } from './staticConfig.ts';

const { generalStatic, endpoints, errorCodes, paths, coreLocalisation, timeZones } = staticConfig;

test('each error has a number of its own', () => {
  const numbers = Object.values(errorCodes);
  // `indexOf` finds the first holder of a number, so what stays is the repetition: 7, 8, 7 leaves
  // [7], and a failure shows the number itself.
  expect(numbers.filter((number, index) => numbers.indexOf(number) !== index)).toEqual([]);
});

test('server roots, base paths and paths join to addresses with single slashes', () => {
  const { apiServerIp, authServerIp, dataServerIp, resourcesServerIp, tacUrl, onlineHelp } = paths;
  for (const root of [apiServerIp, authServerIp, dataServerIp, resourcesServerIp]) {
    expect(root).toMatch(/^https?:\/\/.*[^/]$/);
  }
  for (const [name, path] of Object.values(endpoints).flatMap((group) => Object.entries(group))) {
    const isBase = ['API_URL', 'DATA_API_URL', 'ACCOUNT_URL'].includes(name);
    expect(path, name).toMatch(isBase ? /^\/.+\/$/ : /^[^/].*[^/]$/);
  }
  expect(endpoints.serviceDataEndPoint.DEVICE_PATH).toBe(endpoints.serviceApiEndPoint.DEVICE_PATH);
  expect(tacUrl).toMatch(/^\//);
  expect(onlineHelp).toMatch(/\/$/);
  expect(generalStatic.SHC_URL).toMatch(/^[^/]+\/$/);
});

describe.each(Object.keys(coreLocalisation))('the language "%s"', (language) => {
  const texts = coreLocalisation[language]!;

  test('has every format, and writes a time in one way', () => {
    const format = generalStatic.languageFormat[language]!;
    const messages = generalStatic.languageFormatForMessages[language]!;
    const names = 'hour time timeWithoutAMPM date day day_hour month dateWithoutYear'.split(' ');
    // Empty patterns are dropped before the comparison, so they count as missing. The order counts
    // as well: a language has to declare its formats in the order of `names`.
    expect(Object.keys(format).filter((name) => format[name as keyof typeof format])).toEqual(names);
    expect(Object.keys(messages)).toEqual(['date', 'hour', 'dateHour']);
    expect(generalStatic.languageCultureName[language]).toMatch(new RegExp(`^${language}-`));
    const { hour, date } = format;
    expect([texts.DisplayTimeFormat, messages.hour, messages.date]).toEqual([hour, hour, date]);
    expect([format.time, format.timeWithoutAMPM, messages.dateHour]).toEqual(
      Array(3).fill(`${date} ${hour}`),
    );
  });

  test('has a text for every tag that the configuration holds', () => {
    const { settingsMenu, accessRights, setupModalContents, CONFIG_TYPE, heatingRoomOptions } = generalStatic;
    const tags = [
      ...['NumberSeparator', 'DateFormat', generalStatic.OPERATOR_UNKNOWN, generalStatic.AllCamerasId],
      ...staticConfig.locationTypes,
      ...staticConfig.countryCodes.map(({ Name }) => Name),
      ...Object.keys(timeZones),
      ...Object.values(settingsMenu).flatMap((menu) => menu.map(({ title }) => title)),
      ...accessRights.flatMap(({ name, description }) => [name, description]),
      ...[...generalStatic.timeList, ...generalStatic.tariffTypeTitle, ...generalStatic.bodyTextContents],
      ...Object.values(setupModalContents),
      ...Object.values(CONFIG_TYPE).map((type) => `FTU.ConfigAvailable.${type}.Line1`),
      ...heatingRoomOptions.AllDays.map((day) => `Calendar${day}Tag`),
    ];
    // An empty text counts as missing, and a failure lists the tags concerned.
    expect(tags.filter((tag) => !texts[tag])).toEqual([]);
  });

  test('tells the time zones apart', () => {
    const zones = Object.keys(timeZones).map((zone) => texts[zone]);
    // The set merges equal texts, so its size falls below the number of zones as soon as two of
    // them read alike.
    expect(new Set(zones).size).toBe(zones.length);
  });
});

test('the places of a time zone have the same time in winter and summer', () => {
  // One day in January and one in July are needed: places that agree in winter can still differ in
  // summer, when just one of them moves its clocks.
  const days = [Date.UTC(2025, 0, 15), Date.UTC(2025, 6, 15)];
  const clock = (timeZone: string) => {
    const { format } = new Intl.DateTimeFormat('en', { timeZone, dateStyle: 'short', timeStyle: 'short' });
    // `format` is a getter that returns a bound function, so it works detached from its formatter.
    return days.map(format);
  };
  for (const [zone, places] of Object.entries(timeZones)) {
    for (const place of places) expect(clock(place), `${place} in ${zone}`).toEqual(clock(places[0]!));
  }
});

test('each kind of central unit has its illustrations and its hardware', () => {
  // The names are put together as strings, which the compiler can't check. A type 'Classic' needs
  // `installationStartedClassic`, `installationCompletedClassic` and, in capitals,
  // `SHC_CLASSIC_HARDWARE_SPECS`.
  const missing = Object.values(generalStatic.SHC_TYPE)
    .flatMap((type) => [
      `installationStarted${type}`,
      `installationCompleted${type}`,
      `SHC_${type.toUpperCase()}_HARDWARE_SPECS`,
    ])
    .filter((name) => !(name in generalStatic));
  expect(missing).toEqual([]);
});

test('icons and pictures that the configuration names exist', () => {
  const sprite = readFileSync('public/images/sprite.symbol.svg', 'utf8');
  // As one JSON string, the values can be searched at any depth of nesting.
  const values = JSON.stringify({ ...generalStatic, ...staticConfig.constants });
  const icons = values.match(/GR_Icons_\w+/g)!.filter((icon) => !sprite.includes(`id="${icon}"`));
  // The pattern takes in only `.svg` files below `images/`; the HTML pages of the animations
  // aren't looked up.
  const pictures = values
    .match(/images\/[\w/-]+\.svg/g)!
    .filter((picture) => !existsSync(`public/${picture}`));
  expect([...icons, ...pictures]).toEqual([]);
});

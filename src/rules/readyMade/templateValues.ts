import { mapValues } from 'es-toolkit';
import { getBackendTimeFromShcTime } from '../../data/domain/shcTimeHelpers.ts';
import { getAccountNameForLoggedInUser } from '../../data/domain/users.ts';
import type { ScenarioTemplate } from '../../records/scenarioTemplate.ts';
import { metadataLocalise } from '../../text/localisationHelpers.ts';

/** "^…" stands for what is known only here and now, "{…}" for a text of the template. */
function valueOf(value: unknown, { localization }: ScenarioTemplate): unknown {
  if (typeof value !== 'string') return value;
  if (value.startsWith('^')) {
    if (value.includes('currentUser', 1)) return getAccountNameForLoggedInUser();
    const [, timeOfDay] = /getBackendTime.*?\(([^)]*)\)/.exec(value) ?? [];
    return (timeOfDay && getBackendTimeFromShcTime(timeOfDay)) || '';
  }
  if (value.startsWith('{') && value.endsWith('}')) {
    return metadataLocalise(localization, value.replaceAll(/[{}]/g, ''));
  }
  return value;
}

/** Works out the values that a template lays down. */
export const getTemplateValues = (
  values: Record<string, any>,
  template: ScenarioTemplate,
): Record<string, any> => mapValues(values, (value) => valueOf(value, template));

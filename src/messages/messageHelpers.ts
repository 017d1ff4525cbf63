import { staticConfig } from '../config/staticConfig.ts';
import { callPlugin } from '../data/domain/pluginCalls.ts';
import { toShcTime } from '../data/domain/shcTimeHelpers.ts';
import { actions } from '../data/stores/actionSets.ts';
import { getCapabilityStateWithIdByName } from '../data/stores/capabilityState.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import type { MessageButton, MessageRecord } from '../records/messageRecord.ts';
import { languageService } from '../text/languageService.ts';
import { metadataLocalise } from '../text/localisationHelpers.ts';
import { withdrawMessage } from './messageStore.ts';
import { markAsRead } from './readMarks.ts';

export const getLocalisedString = ({ localisation }: MessageRecord, tag: string): string =>
  metadataLocalise(localisation, tag);

/** The time in one of the language's three formats for messages; nothing for any other format. */
export function getTimeLabel(timestamp: string, format: string): string | undefined {
  const language = languageService.getCurrentLanguage();
  const formats = staticConfig.generalStatic.languageFormatForMessages[language]!;
  const time = toShcTime(timestamp).locale(language);
  if (format === formats.hour || format === formats.date) return time.format(format);
  if (format === formats.dateHour) return `${time.format(formats.date)} ${time.format(formats.hour)}`;
  return undefined;
}

function run(button: MessageButton, record: MessageRecord, fromMessageCentre?: boolean): void {
  const { devices, capabilities, message } = record;
  if (button.Url) {
    NavigationHistoryCache.goTo(button.Url);
  } else if (button.StateName && button.StateValue !== undefined && devices[0]) {
    const state = getCapabilityStateWithIdByName(devices[0], button.StateName);
    if (state?.capabilityId) actions.capabilityStateChangeRequested(state, button.StateValue);
  } else {
    const { type, timestamp } = message;
    callPlugin(button.OnAction, { devices, type, capabilities, timestamp }, fromMessageCentre);
  }
}

/** Runs a button of a message; the message then counts as read unless the button says otherwise. */
export function doAction(button: MessageButton, record: MessageRecord, fromMessageCentre?: boolean): void {
  run(button, record, fromMessageCentre);
  if (button.DoNotMarkMessageAsRead) return;
  // Nobody may wait for the back end before an alarm makes way. If it stays unread, the next load offers it again.
  withdrawMessage(record);
  if (!record.message.read) void markAsRead(record.message);
}

import { staticConfig } from '../config/staticConfig.ts';
import { toShcTime } from '../data/domain/shcTimeHelpers.ts';
import { getCapabilityStateWithIdByName } from '../data/stores/capabilityState.ts';
import { actions } from '../data/stores/actionSets.ts';
import { updateMessageReadStatus } from '../data/transport/shcCommands.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { log } from '../log/log.ts';
import { languageService } from '../text/languageService.ts';
import { metadataLocalise } from '../text/localisationHelpers.ts';
import type { MessageButton, MessageRecord } from '../records/messageRecord.ts';

export const getLocalisedString = ({ localisation }: MessageRecord, tag: string): string =>
  metadataLocalise(localisation, tag);

/** The time in one of the language's three formats for messages; nothing for any other format. */
export function getTimeLabel(timestamp: string, format: string): string | undefined {
  const formats = staticConfig.generalStatic.languageFormatForMessages[languageService.getCurrentLanguage()]!;
  const time = toShcTime(timestamp);
  if (format === formats.hour || format === formats.date) return time?.format(format);
  if (format === formats.dateHour) return `${time?.format(formats.date)} ${time?.format(formats.hour)}`;
  return undefined;
}

function run(button: MessageButton, record: MessageRecord, fromMessageCentre?: boolean): void {
  const { devices, capabilities, message } = record;
  if (button.Url) {
    NavigationHistoryCache.goInto(button.Url);
  } else if (button.StateName && button.StateValue !== undefined && devices[0]) {
    const state = getCapabilityStateWithIdByName(devices[0], button.StateName);
    if (state?.capabilityId) actions.capabilityStateChangeRequested(state, button.StateValue);
  } else if (typeof button.OnAction === 'function') {
    const { type, timestamp } = message;
    button.OnAction({ devices, type, capabilities, timestamp }, fromMessageCentre);
  }
}

/** Runs a button of a message; the message then counts as read unless the button says otherwise. */
export function doAction(button: MessageButton, record: MessageRecord, fromMessageCentre?: boolean): void {
  run(button, record, fromMessageCentre);
  const { message } = record;
  if (message.read || button.DoNotMarkMessageAsRead) return;
  updateMessageReadStatus(message, true).then(
    () => actions.markMessageAsRead(message.id),
    (error: unknown) => log.error('updateMessageReadStatus error', error),
  );
}

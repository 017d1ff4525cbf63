import { isEqual, once } from 'es-toolkit';
import { staticConfig } from '../config/staticConfig.ts';
import { toShcTime } from '../data/domain/shcTimeHelpers.ts';
import { actions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { failureOf } from '../data/transport/failureOf.ts';
import { expiry } from '../data/transport/promiseUtils.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { log } from '../log/log.ts';
import type { MessageButton, MessageRecord } from '../records/messageRecord.ts';
import { languageService } from '../text/languageService.ts';
import { metadataLocalise } from '../text/localisationHelpers.ts';
import { callForButton, switchDevice } from './buttonOrders.ts';
import { offerMessage, withdrawMessage } from './messageStore.ts';
import { markAsRead } from './readMarks.ts';

const { errorCodes, generalStatic } = staticConfig;
const { EXTRA_LONG_TIMEOUT, MEDIUM_TIMEOUT } = generalStatic;

export const getLocalisedString = ({ localisation }: MessageRecord, tag: string): string =>
  metadataLocalise(localisation, tag);

/** The time in one of the language's three formats for messages; nothing for any other format. */
export function getTimeLabel(timestamp: string, format: string): string | undefined {
  const language = languageService.getCurrentLanguage();
  const formats = generalStatic.languageFormatForMessages[language]!;
  const time = toShcTime(timestamp).locale(language);
  if (format === formats.hour || format === formats.date) return time.format(format);
  if (format === formats.dateHour) return `${time.format(formats.date)} ${time.format(formats.hour)}`;
  return undefined;
}

/** Nothing to wait for, or the command that the home has to take. */
function run(
  button: MessageButton,
  record: MessageRecord,
  fromMessageCentre?: boolean,
): Promise<void> | undefined {
  const { devices, capabilities, message } = record;
  if (button.Url) NavigationHistoryCache.goTo(button.Url);
  else if (button.StateName && button.StateValue !== undefined && devices[0]) {
    return switchDevice(devices[0], button.StateName, button.StateValue, capabilities);
  } else if (button.OnAction) {
    const { type, timestamp } = message;
    return callForButton(devices, () =>
      button.OnAction!({ devices, type, capabilities, timestamp }, fromMessageCentre),
    );
  }
  return undefined;
}

/**
 * Each ring of a bell is a message of its own, and all look alike: whoever answers the last one means them all. What names no
 * device may tell of something else each time.
 */
const unreadUntil = ({ devices, capabilities, message }: MessageRecord): MessageRecord[] =>
  getStore('message').state.messages.filter(
    (other) =>
      devices.length > 0 &&
      !other.message.read &&
      other.message.id !== message.id &&
      other.message.type === message.type &&
      Date.parse(other.message.timestamp) <= Date.parse(message.timestamp) &&
      isEqual([other.devices, other.capabilities], [devices, capabilities]),
  );

/** The answer may be all that was lost: whoever has opened the door must not do so again without a look. */
const mayBeDone = (error: any): boolean => error?.errorcode !== undefined && failureOf(error) === 'unheard';

/**
 * Runs a button of a message; the message then counts as read unless the button says otherwise. It makes way at once, and
 * comes back when the command has failed, or nobody has heard of it for long. "Later", which commands nothing, puts it away
 * unread: the next load offers it again.
 */
export function doAction(button: MessageButton, record: MessageRecord, fromMessageCentre?: boolean): void {
  const { message } = record;
  const isSameUser = Credentials.untilSignOut();
  const command = run(button, record, fromMessageCentre);
  const staysUnread = button.DoNotMarkMessageAsRead;
  const meant = staysUnread && command ? [] : [record, ...unreadUntil(record)];
  // If a mark gets lost, the next load offers its message again.
  const mark = () => {
    if (staysUnread || !isSameUser()) return;
    for (const each of meant) if (!each.message.read) void markAsRead(each.message);
  };
  const tell = once((error: unknown) => {
    if (!isSameUser()) return;
    log.warn('A button of a message has failed', error);
    actions.newTakeOver(mayBeDone(error) ? 'DeviceNotConfirmed' : 'DeviceNotSwitched');
    // Also where it has stayed: it would hide the notice.
    offerMessage(message.id, true);
  });
  meant.forEach(withdrawMessage);
  if (!command) return mark();
  // Long enough for a lost answer to be missed, and for a look at what the home has stored.
  const endWait = expiry(
    () => tell({ errorcode: errorCodes.serviceTimeout }),
    EXTRA_LONG_TIMEOUT,
    MEDIUM_TIMEOUT,
  );
  command.finally(endWait).then(mark, tell);
}

import { sortBy } from 'es-toolkit';
import { toShcTime } from '../../data/domain/shcTimeHelpers.ts';
import { minute } from '../../data/domain/time.ts';
import { getMomentText } from '../../data/domain/timeFormatting.ts';
import { actions } from '../../data/stores/actionSets.ts';
import { doAction, getLocalisedString } from '../../messages/messageHelpers.ts';
import { alarmWithoutTexts } from '../../messages/messageProcessing.ts';
import { getMessageText } from '../../messages/messageText.ts';
import { PluginBoundary } from '../../plugins/pluginBoundary.tsx';
import type { MessageButton, MessageRecord } from '../../records/messageRecord.ts';
import { isNotice, type TakeOver } from '../../records/takeOver.ts';
import { yieldToAlarm } from '../../signIn/inAppBrowserFlows.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { classes } from '../../ui/classes.ts';
import { KitModal, OverAllPages } from '../../ui/dialogs/kitModal.tsx';
import { TextDialog } from '../../ui/dialogs/textDialog.tsx';
import { Markup } from '../../ui/markup.tsx';
import { ifChanged, StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { SvgIcon } from '../../ui/svgIcon.tsx';
import { useTimely, useToday } from '../../ui/today.ts';
import './takeoverOverlay.css';

const isMessage = ({ type }: TakeOver): boolean => type === 'Message';
const isEmergency = ({ message }: TakeOver): boolean => message?.metaData?.TakeOver === 'Security';
/** The button of a message has failed, or may have. */
const isFailureNotice = ({ id }: TakeOver): boolean =>
  ['DeviceNotSwitched', 'DeviceNotConfirmed'].includes(id);
const sentAt = ({ message }: TakeOver): number => Date.parse(message.message.timestamp);

/**
 * An alarm waits for no other question, and of several messages the newest comes first: whoever opens the door after an old
 * ring would open another one. Where a button has failed, the notice that tells so goes before its message.
 */
function firstOf(takeovers: TakeOver[]): TakeOver | undefined {
  const [first] = takeovers;
  const messages = sortBy(takeovers.filter(isMessage), [(takeOver) => -sentAt(takeOver)]);
  const newest = messages.find(isEmergency) ?? (first && isMessage(first) ? messages[0] : first);
  return (newest?.hasFailed && takeovers.find(isFailureNotice)) || newest;
}

/** Draws one takeover of the queue. */
export class TakeoverOverlay extends StoreConnectedPage<{ path: string }, { takeOver?: TakeOver }> {
  constructor(props: { path: string }) {
    super(props);
    this.connect('takeOver', ({ takeovers }) => ({ takeOver: firstOf(takeovers) }), ifChanged);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.#uncover();
  }

  override componentDidUpdate(_props: unknown, before: { takeOver?: TakeOver }): void {
    if (before.takeOver !== this.state.takeOver) this.#uncover();
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    yieldToAlarm(false);
  }

  /** Nothing may hide a question. */
  #uncover(): void {
    const { takeOver } = this.state;
    if (takeOver) actions.changePendingState(false);
    yieldToAlarm(takeOver !== undefined && (isMessage(takeOver) || isFailureNotice(takeOver)));
  }

  override render() {
    const { takeOver } = this.state;
    if (!takeOver) return null;
    const View = views[takeOver.type] ?? MessageTakeover;
    return (
      <OverAllPages value>
        <View key={takeOver.id} takeOver={takeOver} />
      </OverAllPages>
    );
  }
}

/** The phone's back key neither answers a question nor changes the page below it. */
const stay = () => {};

interface ViewProps {
  takeOver: TakeOver;
}

const views: Record<string, (props: ViewProps) => React.ReactNode> = {
  GenericOverlay,
  ModalOverlay: ({ takeOver }) => {
    const CallersModal = takeOver.modal!;
    return <CallersModal {...takeOver} remove={() => actions.deleteTakeOver(takeOver.id)} />;
  },
};

function GenericOverlay({ takeOver }: ViewProps) {
  const { id, iconName, title, message, buttonTitle, rejectButtonTitle } = takeOver;
  const remove = () => actions.deleteTakeOver(id);
  const answer = (action: unknown) => () => {
    try {
      if (typeof action === 'function') action();
    } finally {
      remove();
    }
  };
  return (
    <TextDialog
      show
      onHide={isNotice(takeOver) ? remove : stay}
      warning
      picture={<SvgIcon iconName={iconName} />}
      title={title}
      text={<Markup text={message} />}
    >
      {buttonTitle && <Button onClick={answer(takeOver.confirmAction)}>{buttonTitle}</Button>}
      {rejectButtonTitle && (
        <Button look="secondary" onClick={answer(takeOver.rejectAction)}>
          {rejectButtonTitle}
        </Button>
      )}
    </TextDialog>
  );
}

const isOrder = ({ StateName, OnAction }: MessageButton): boolean => Boolean(StateName || OnAction);

/**
 * Whatever the template offers, there is a button that makes the way free, also when another one keeps failing. Nobody has to
 * feed the cat for that, only because "Mute" leaves the message where it is.
 */
function buttonsOf(record: MessageRecord, hasFailed?: boolean): { label: string; button: MessageButton }[] {
  const { Actions = [] } = record.metaData;
  const buttons = Actions.map((button) => ({ label: getLocalisedString(record, button.Name), button }));
  const staysPut = (button: MessageButton) => isOrder(button) && button.DoNotMarkMessageAsRead;
  const mayStay = hasFailed || Actions.some(staysPut);
  const makesWay = (button: MessageButton) => !isOrder(button) || !mayStay;
  if (Actions.some(makesWay)) return buttons;
  return [...buttons, { label: coreLocalise('OkTag'), button: { Name: 'OkTag' } }];
}

/** Whatever its plug-in does wrong, an alarm is told. */
function MessageTakeover({ takeOver }: ViewProps) {
  const record = takeOver.message as MessageRecord;
  const { metadata, localisation } = alarmWithoutTexts();
  return (
    <PluginBoundary standIn={<MessageDialog record={{ ...record, metaData: metadata, localisation }} />}>
      <MessageDialog record={record} hasFailed={takeOver.hasFailed} />
    </PluginBoundary>
  );
}

/** When the message came; nothing while that was just now. */
function AgeOfMessage({ timestamp }: { timestamp: string }) {
  useToday();
  const isOld = useTimely(() => Number(Date.now() - Date.parse(timestamp) > minute));
  if (!isOld) return null;
  return <time className="takeover_time">{getMomentText(toShcTime(timestamp))}</time>;
}

/** Goes with any button but one that orders something and leaves the message unread. */
function MessageDialog({ record, hasFailed }: { record: MessageRecord; hasFailed?: boolean }) {
  const { Icon, TakeOver: kind } = record.metaData;
  return (
    <KitModal show backdrop="static" className="takeover_frame" onHide={stay}>
      <section className={classes('overlay notification takeover', kind === 'Security' && 'emergency')}>
        <div className="takeover_icon">
          <SvgIcon iconName={Icon} />
        </div>
        <KitModal.Title>
          <Markup as="span" text={getMessageText(record, 'Title')} />
        </KitModal.Title>
        <AgeOfMessage timestamp={record.message.timestamp} />
        <KitModal.Body className="takeover_text">
          <Markup text={getMessageText(record, 'Body')} />
        </KitModal.Body>
        <div className="takeover_actions">
          {buttonsOf(record, hasFailed).map(({ label, button }, index) => (
            <Button
              key={index}
              look={index > 0 ? 'secondary' : 'main'}
              onClick={() => doAction(button, record)}
            >
              {label}
            </Button>
          ))}
        </div>
      </section>
    </KitModal>
  );
}

/*
 * Shows at most one notice for a device: a problem, else a message as a link, else nothing.
 * `getNotice` chooses at each render from the device's id and its list of indicators. Two things
 * start a redraw from here: another list for this device, and another stored config of it.
 */
import { upperFirst } from 'es-toolkit';
import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { getMessageText } from '../messages/messageText.ts';
import type { MessageRecord } from '../records/messageRecord.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { Link } from '../ui/link.tsx';
import { Markup } from '../ui/markup.tsx';
import { SvgIcon } from '../ui/svgIcon.tsx';
import { getNotice } from './deviceProblems.ts';
import { DeviceStateFollower } from './deviceStateFollower.ts';

const { System } = staticConfig.generalStatic;

interface DeviceTileNotificationProps {
  deviceId: string;
}

/** What is wrong with the device, or what a message says of it. */
export class DeviceTileNotification extends DeviceStateFollower<
  DeviceTileNotificationProps,
  { indicators: Record<string, MessageRecord[]> }
> {
  protected get deviceId(): string {
    return this.props.deviceId;
  }

  constructor(props: DeviceTileNotificationProps) {
    super(props);
    // Lists are compared by reference and for this device alone, so a change for another device
    // does not count.
    this.connect(
      'indicator',
      ({ indicators }) => ({ indicators }),
      (next, current) => next.indicators[this.deviceId] !== current.indicators[this.deviceId],
    );
    // The event does not say which device changed. The config seen last is kept to skip redraws
    // when this device's entry is still the same object.
    let seen = entityCache.deviceConfigs.get(props.deviceId);
    this.observe('devices', () => {
      const present = entityCache.deviceConfigs.get(this.deviceId);
      if (present !== seen) this.forceUpdate();
      seen = present;
    });
  }

  override render() {
    const { problem, message } = getNotice(this.deviceId, this.state.indicators[this.deviceId]);
    // The name of the problem makes the text's tag: `offline` would give `OfflineError`.
    if (problem) {
      return (
        <div className="notification">
          <SvgIcon iconName={System.OverlayError} />
          <span>{coreLocalise(`${upperFirst(problem.name)}Error`)}</span>
        </div>
      );
    }
    if (!message) return null;
    // A message without an id can't be opened by itself, so its link leads to the list.
    const { id } = message.message;
    return (
      <div className="notification" onClick={(event) => event.stopPropagation()}>
        <Link to={id ? `/messages/${id}` : '/messages'}>
          {message.metaData.Icon && <SvgIcon iconName={message.metaData.Icon} />}
          <Markup as="span" text={getMessageText(message, 'Title')} />
          <SvgIcon iconName={System.Next} />
        </Link>
      </div>
    );
  }
}

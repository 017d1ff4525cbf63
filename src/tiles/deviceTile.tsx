/*
 * Draws one device as a tile that follows the capability states. `render` asks `switchOf` first:
 * with a result the tile is a button whose press requests the state `next`, without one it is a
 * plain box with the text of `readingOf`. The tile keeps no state of its own, so what it shows is
 * worked out anew at each render.
 */
import { getDeviceName, getIconForDevice } from '../data/domain/deviceMetadataHelpers.ts';
import { getIdFromLinkPath } from '../data/domain/linkHelpers.ts';
import type { Device } from '../records/records.ts';
import { actions } from '../data/stores/actionSets.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { classes } from '../ui/classes.ts';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { SvgIcon } from '../ui/svgIcon.tsx';
import { SwitchLook } from '../ui/choices/switch.tsx';
import { readingOf, switchOf } from './deviceSummary.ts';
import './deviceTile.css';

/** One device with what it does now. The whole tile is the switch of a lamp or a plug. */
export class DeviceTile extends StoreConnectedPage<{ device: Device }> {
  constructor(props: { device: Device }) {
    super(props);
    this.observe('capabilityState', ({ capabilityId }) => {
      const own = this.props.device.capabilities?.map(getIdFromLinkPath);
      // An event without a `capabilityId` may concern any device, so it redraws the tile; one with
      // an id counts only when this device links to it.
      if (!capabilityId || own?.includes(capabilityId)) this.forceUpdate();
    });
  }

  override render() {
    const { device } = this.props;
    const found = switchOf(device);
    const text = found ? coreLocalise(found.isOn ? 'StateOnTag' : 'StateOffTag') : readingOf(device);
    const content = (
      <>
        <SvgIcon iconName={getIconForDevice(device) ?? 'GR_Icons_Device_sensor'} />
        <span className="device_tile_name">{getDeviceName(device)}</span>
        {/* Of a switch, screen readers tell it by themselves. */}
        <span className="device_tile_state" aria-hidden={found && true}>
          {text}
        </span>
      </>
    );
    if (!found) return <div className="device_tile">{content}</div>;
    // A press flips nothing here: the tile looks different only once a later render gets another
    // answer from `switchOf`.
    const { isOn, isPending, state, next } = found;
    return (
      <button
        type="button"
        role="switch"
        aria-checked={isOn}
        className={classes('device_tile', isOn && 'on', isPending && 'state_pending')}
        onClick={() => actions.capabilityStateChangeRequested(state, next)}
      >
        {content}
        <SwitchLook checked={isOn} />
      </button>
    );
  }
}

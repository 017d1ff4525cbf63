import { cloneDeep, isEqual, isNil } from 'es-toolkit';
import { createRef, type ReactNode } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { getUnderlyingDeviceIds, isVrcc } from '../../data/domain/deviceHelpers.ts';
import { getPropertyStateByName, type PropertyState } from '../../data/domain/propertyStates.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import type { Wording } from '../../records/wording.ts';
import { localise } from '../../text/localisationHelpers.ts';
import { classes } from '../classes.ts';
import { noteEntry } from '../pages/pageUse.ts';
import { StoreConnectedPage } from '../pages/storeConnectedPage.ts';
import { RangeSliderKit } from './rangeSliderKit.ts';
import { hueColour, paintHandle } from './sliderColours.ts';
import { scaleOf, sliderOptions } from './sliderOptions.ts';
import {
  boundsOf,
  isOfType,
  partEqualValues,
  type SliderTextOptions,
  sliderValueText,
} from './sliderValues.ts';
import './slider.css';

export interface SliderChange {
  name: string;
  value: any;
  capabilityType?: string;
  capabilityId?: string;
}

export interface SliderProps extends SliderTextOptions {
  /** Capability records with their states or, with `dataObjectSupplied`, plain {`name`, `value`}. */
  dataObject?: Record<string, any>[];
  dataObjectSupplied?: boolean;
  /** Two names make a range with two handles. */
  propertyName: string | string[];
  capabilityType?: string;
  capabilityId?: string;
  margin?: number | string;
  snap?: boolean;
  orientation?: 'vertical' | 'horizontal';
  colorType?: string;
  /** Shown value = stored value / factor. */
  factor?: number;
  /** Marks the slider as pending and makes it immovable. */
  disabled?: boolean;
  displayName?: string;
  localisationMetadata?: Wording;
  hideValue?: boolean;
  onChange?: (change: SliderChange) => void;
  onUpdate?: (values: number[], handle: number) => void;
}

interface ShownValue {
  capabilityType?: string;
  value: number;
  /** The home has forgotten how warm it should be: the handle waits for somebody to say it. */
  isForgotten: boolean;
}

interface Data {
  propertyObject: (PropertyState | undefined)[];
  displayObject: ShownValue[];
  deviceId?: string;
  disabled: boolean;
  noSliderState: boolean;
}

interface State extends Data {
  errors: Record<string, boolean>;
}

/** What the home says: a change that it has refused counts, too. */
const reportOf = (properties: Data['propertyObject']): unknown[] =>
  properties.map((each) => [each?.value, Boolean(each?.pending)]);

/** In °C. Where a plug-in knows no limits, one careless step from the middle of the range would order 50. */
const usualWarmth = 21;

function readData(
  props: SliderProps,
  before: Pick<Data, 'propertyObject' | 'displayObject'> = { propertyObject: [], displayObject: [] },
): Data {
  const { dataObject, dataObjectSupplied, propertyName, capabilityType, capabilityId, factor } = props;
  const propertyObject: (PropertyState | undefined)[] = dataObjectSupplied
    ? cloneDeep((dataObject ?? []) as PropertyState[])
    : [propertyName]
        .flat()
        .map((name) => getPropertyStateByName(dataObject, name, capabilityType, capabilityId));
  // Heating has to be set again, while a lamp may have no colour at the moment, and needs none.
  const mayForget = !dataObjectSupplied && props.colorType === 'temperature';
  const noSliderState =
    propertyObject.length === 0 ||
    propertyObject.some((property) => (mayForget ? !property : isNil(property?.value)));
  const isPending = !dataObjectSupplied && propertyObject.some((property) => Boolean(property?.pending));
  const disabled = Boolean(props.disabled) || isPending;
  // What the user has chosen stays in view until the home answers. A slider that is locked for good follows the home.
  const isAnswered = !isPending && !isEqual(reportOf(propertyObject), reportOf(before.propertyObject));

  let { displayObject } = before;
  if (!noSliderState && (!disabled || isAnswered || displayObject.length === 0)) {
    displayObject = propertyObject.map((property) => {
      const { value, targetValue, pending } = property!;
      // Whoever comes back to the page goes on from what they have asked for.
      const shown = isPending && pending ? targetValue : value;
      const isForgotten = isNil(shown);
      return {
        capabilityType: property!.capabilityType ?? capabilityType,
        value: isForgotten ? usualWarmth : Number(shown) / (factor || 1),
        isForgotten,
      };
    });
  }
  const deviceId = dataObject?.find(({ id }) => id)?.id;
  return { propertyObject, displayObject, deviceId, disabled, noSliderState };
}

/** Pixels between the labels of a range. */
const labelGap = 12;

export class Slider extends StoreConnectedPage<SliderProps, State> {
  /** The user is dragging. */
  moving = false;
  readonly #track = createRef<HTMLDivElement>();
  readonly #labels = createRef<HTMLDivElement>();
  readonly #background = createRef<HTMLDivElement>();
  #kit?: RangeSliderKit;
  #effect?: HTMLElement;
  #lastReported?: number[];

  constructor(props: SliderProps) {
    super(props);
    this.state = { ...readData(props), errors: {} };
    this.connect('error', ({ data }) => ({ errors: data }));
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.#fitKit(this.hasRested);
    this.defer(this.#placeLabels, 400);
    window.addEventListener('resize', this.#placeLabels);
  }

  override UNSAFE_componentWillReceiveProps(next: SliderProps): void {
    // The handle must not jump under the finger.
    if (this.moving && (!next.dataObjectSupplied || isEqual(next.dataObject, this.props.dataObject))) return;
    this.setState((before) => readData(next, before));
  }

  override componentDidUpdate(previous: SliderProps, before: State): void {
    this.#fitKit();
    this.#kit?.setTexts(this.state.displayObject.map(({ value }) => this.#spokenText(value)));
    if (previous === this.props) return;
    if (!this.moving) this.#kit?.rescale(scaleOf(this.props));
    if (!this.moving && this.state.displayObject !== before.displayObject) this.forceUpdate();
    if (previous.disabled !== this.props.disabled) this.#kit?.setDisabled(Boolean(this.props.disabled));
  }

  override componentWillUnmount(): void {
    window.removeEventListener('resize', this.#placeLabels);
    this.#endKit();
    super.componentWillUnmount();
  }

  /** Draws nothing anew: moves the handles to the values shown. */
  override forceUpdate(): void {
    this.#kit?.moveTo(this.state.displayObject.map(({ value }) => value));
  }

  #is(word: string): boolean {
    return isOfType(this.props.sliderType, word);
  }

  #hasError(): boolean {
    const { dataObject, dataObjectSupplied } = this.props;
    const { errors, deviceId, noSliderState, displayObject } = this.state;
    if (!dataObject?.length) return false;
    if (displayObject.some(({ isForgotten }) => isForgotten)) return true;
    const device = dataObjectSupplied || !deviceId ? undefined : entityCache.devices.get(deviceId);
    if (device && isVrcc(device)) {
      // One that still reaches a device works; one that has none does not.
      return getUnderlyingDeviceIds(device).every((id) => !id.trim() || errors[id.trim()] === true);
    }
    return errors[deviceId!] === true || noSliderState;
  }

  /** The kit's instance ends with its element, which is gone while nothing is drawn, and with the state. */
  #fitKit(isBack = false): void {
    const element = this.#track.current;
    const { noSliderState, displayObject } = this.state;
    if (this.#kit && (noSliderState || this.#kit.element !== element)) this.#endKit();
    if (this.#kit || !element || noSliderState || displayObject.length === 0) return;

    const start = displayObject.map(({ value }) => value);
    const options = sliderOptions(this.props, start, this.#title(), (value) => this.#spokenText(value));
    const handlers = {
      start: () => {
        this.moving = true;
      },
      end: () => {
        this.moving = false;
      },
      slide: this.#onSlide,
      update: this.#onUpdate,
      change: this.#onChange,
    };
    this.#kit = new RangeSliderKit(element, options, handlers, this.#stepsByTap());
    this.#kit.setDisabled(Boolean(this.props.disabled));
    if (this.#is('slider_double')) this.defer(() => this.forceUpdate(), 50);
    if (this.#is('brightness') && this.#is('with_bg') && this.#is('with_effect'))
      this.#addEffect(element, start);
    // An owner that keeps the start would lose what was chosen since.
    if (this.props.dataObjectSupplied && !isBack) this.#reportStart();
  }

  /** Not upright, and not a lamp itself: a careless touch would light it. */
  #stepsByTap(): boolean {
    const { orientation, dataObjectSupplied, formatValue } = this.props;
    const isLight = this.#is('brightness') || this.#is('saturation') || formatValue;
    return orientation !== 'vertical' && Boolean(dataObjectSupplied || !isLight);
  }

  #endKit(): void {
    this.#kit?.destroy();
    this.#kit = undefined;
    this.#effect = undefined;
    this.moving = false;
  }

  #addEffect(track: HTMLElement, [value]: number[]): void {
    this.#effect = document.createElement('div');
    this.#effect.className = 'slider_effect';
    this.#effect.style.width = `${value}%`;
    track.append(this.#effect);
  }

  #reportStart(): void {
    const { capabilityId, capabilityType, onChange, dataObject } = this.props;
    for (const record of dataObject!)
      onChange?.({ ...(record as SliderChange), capabilityId, capabilityType });
  }

  #parted(values: number[]): number[] {
    const { step, range } = this.props;
    this.#lastReported = partEqualValues(values, this.#lastReported, Number(step) || 1, boundsOf(range));
    return this.#lastReported;
  }

  #onSlide = (moved: number[], index: number) => {
    const values = this.#parted(moved);
    const handle = index % values.length;
    this.setState(({ displayObject }) => ({
      displayObject: displayObject.map((shown, i) =>
        i === handle ? { ...shown, value: values[i]!, isForgotten: false } : shown,
      ),
    }));
    if (this.#is('with_bg')) this.#markTrack('sliding');
  };

  #onUpdate = (moved: number[], index: number) => {
    const values = this.#parted(moved);
    const handle = index % values.length;
    if (this.#effect) this.#effect.style.width = `${values[0]}%`;
    if (this.#is('slider_double')) {
      this.#spreadLabels();
      this.defer(this.#placeLabels, 100);
    }
    if (this.#is('with_bg')) {
      this.#paint(handle, values[handle]!);
      this.#track.current?.classList.remove('changed');
    }
    this.props.onUpdate?.(values, handle);
  };

  #onChange = (moved: number[], index: number) => {
    const values = this.#parted(moved);
    const handle = index % values.length;
    const { capabilityType, capabilityId, factor, onChange } = this.props;
    if (this.#is('with_bg')) this.#markTrack('changed');
    const name = this.state.propertyObject[handle]!.name;
    // 2.3 × 100 is 229.99999999999997 for the computer, and a home that cuts it off stores 229.
    const value = Number((values[handle]! * (factor || 1)).toPrecision(12));
    noteEntry(this.#track.current!);
    onChange?.({ name, value, capabilityType, capabilityId });
  };

  #markTrack(mark: 'sliding' | 'changed'): void {
    this.#track.current?.classList.toggle('sliding', mark === 'sliding');
    this.#track.current?.classList.toggle('changed', mark === 'changed');
  }

  #paint(index: number, value: number): void {
    // The kit announces the start values before its instance is known.
    const handle = this.#track.current?.querySelectorAll<HTMLElement>('.noUi-handle')[index];
    if (!handle) return;
    paintHandle(handle, value, this.props);
    const code = this.#is('saturation')
      ? hueColour(this.props, this.state.displayObject[0]?.capabilityType)
      : this.props.formatValue?.(value)?.code;
    if (!code) return;
    handle.style.setProperty('--colour', `#${code}`);
    if (this.#is('saturation')) this.#background.current?.style.setProperty('--colour', `#${code}`);
  }

  /** While the handles move: the closer they are, the further their labels keep apart. */
  #spreadLabels(): void {
    this.#moveLabels((distance) => Math.min(window.innerWidth / 2 / distance, 15));
  }

  #placeLabels = () => {
    if (this.#is('slider_double')) this.#moveLabels((distance) => (distance < 50 ? 15 : 0));
  };

  #moveLabels(spreadOf: (distance: number) => number): void {
    const [low, high] = this.#kit?.offsets ?? [];
    const labels = this.#labels.current?.children;
    if (low === undefined || high === undefined || labels?.length !== 2) return;
    const [lowLabel, highLabel] = [...labels] as [HTMLElement, HTMLElement];
    // On a narrow phone the usual spread is not enough to keep them from touching.
    const room = (lowLabel.offsetWidth + highLabel.offsetWidth) / 2 + labelGap;
    const spread = Math.max(spreadOf(high - low), (room - (high - low)) / 2);
    // Beyond the ends of the track they would leave its card.
    const { offsetLeft, offsetWidth } = this.#track.current!;
    const start = offsetLeft + Math.max(spread - low, 0) - Math.max(high + spread - offsetWidth, 0);
    lowLabel.style.left = `${start + low - spread}px`;
    highLabel.style.left = `${start + high + spread}px`;
  }

  #title(): string {
    const { displayName, localisationMetadata } = this.props;
    return displayName ? (localise(localisationMetadata, displayName, true) ?? displayName) : '';
  }

  #text(value: number): string {
    return this.#hasError()
      ? staticConfig.generalStatic.unknownValueSign
      : sliderValueText(value, this.props);
  }

  /** A kind without a text of its own still has to say where it stands. */
  #spokenText(value: number): string {
    return this.#text(value) || String(value);
  }

  override render(): ReactNode {
    const { sliderType, orientation, colorType, dataObjectSupplied, hideValue } = this.props;
    const { displayObject, disabled, noSliderState } = this.state;
    const hasError = this.#hasError();
    if (noSliderState && !hasError) return null;
    const isDouble = displayObject.length === 2;
    // In error there may be no values, but there is a sign for each.
    const values = noSliderState ? this.state.propertyObject.map(() => ({ value: 0 })) : displayObject;
    return (
      <div
        className={classes(
          'slider_container',
          sliderType,
          orientation === 'vertical' && 'vertical',
          colorType,
          isDouble && 'double',
          disabled && !dataObjectSupplied && 'state_pending',
          (hasError || (disabled && dataObjectSupplied)) && 'error',
        )}
      >
        <div className="slider_label">
          <span className="slider_title">{this.#title()}</span>
          {!hideValue && (
            <div className="slider_values" ref={this.#labels}>
              {values.map(({ value }, index) => (
                // The handle says it itself.
                <output
                  key={index}
                  aria-live="off"
                  className={isDouble ? ['minimum', 'maximum'][index] : undefined}
                >
                  {this.#text(value)}
                </output>
              ))}
            </div>
          )}
        </div>
        <div className="slider_background" ref={this.#background} />
        <div className="slider_track" ref={this.#track} />
      </div>
    );
  }
}

import { inRange, isEqual, minBy } from 'es-toolkit';
import { createRef, type KeyboardEvent, type MouseEvent, type PointerEvent } from 'react';
import { day } from '../../data/domain/time.ts';
import { lateFile } from '../../data/transport/lateFile.ts';
import { log } from '../../log/log.ts';
import { chartSetOf } from '../../styles/chartTheme.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { classes } from '../../ui/classes.ts';
import { ifChanged, StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { getPointTimeText } from '../reportPeriods.ts';
import type { ChartSeries } from '../reportSeries.ts';
import type { ChartDrawing } from './chartDrawing.ts';
import type { ReportChartOptions } from './chartOptions.ts';
import type { ChartPlace } from './chartReading.ts';
import { ChartTooltip, getTooltipRows, type ShownPoint, spaced } from './chartTooltip.tsx';
import './reportChart.css';

interface ReportChartState {
  language: string;
  utcOffset: number;
  /** What is pointed at, by series. */
  places: (ChartPlace | undefined)[];
  loading: boolean;
}

/** The part of the window that is shown. */
type Range = readonly [from: number, to: number];
const whole: Range = [0, 1];
const narrowest = 0.01;

/** Two taps are one gesture if the finger comes down again so soon, in milliseconds, and so close by, in pixels. */
const doubleTap = { time: 300, distance: 40 };
const closer = 1 / 4;

const haveSameData = ({ data: before }: ChartSeries, { data }: ChartSeries): boolean =>
  before === data ||
  (before.length === data.length &&
    before.every((point, index) => point[0] === data[index]![0] && Object.is(point[1], data[index]![1])));

const haveSameSeries = (before: readonly ChartSeries[], next: readonly ChartSeries[]): boolean =>
  before.length === next.length &&
  before.every((series, index) => {
    const other = next[index]!;
    return isEqual({ ...series, data: [] }, { ...other, data: [] }) && haveSameData(series, other);
  });

const windowsOf = ({ xAxisOptions }: ReportChartOptions) => xAxisOptions.map(({ min, max }) => [min, max]);
const isSameWindow = (before: ReportChartOptions, next: ReportChartOptions): boolean =>
  isEqual(windowsOf(before), windowsOf(next));

/** The chart of all reports. A finger on it, or on the strip below, reads the values. */
export class ReportChart extends StoreConnectedPage<{ options: ReportChartOptions }, ReportChartState> {
  readonly #theme = chartSetOf(this.props.options.themeType);
  readonly #canvas = createRef<HTMLCanvasElement>();
  readonly #scheme = matchMedia('(prefers-color-scheme: dark)');
  #isShown = false;
  #drawing?: ChartDrawing;
  /** What was drawn last, perhaps before a rest. */
  #drawn?: { options: ReportChartOptions; language: string; utcOffset: number };
  #range: Range = whole;
  /** Where on the chart the values are read, from 0 to 1. */
  #position = 1;
  /** By the user, among earlier ones; else it follows the latest value. */
  #isChosen = false;
  readonly #fingers = new Map<number, number>();
  /** What was read before the first finger came. Nothing leads back to it once the chart shows another part or window. */
  #before?: { position: number; isChosen: boolean; isRead: boolean };
  /** What lay under two fingers when the second one came. */
  #pinched: readonly number[] = [];
  /** When a finger came down last. */
  #cameDown = 0;
  /** Which a second one may follow. */
  #lastTap?: { time: number; x: number; y: number };

  constructor(props: { options: ReportChartOptions }) {
    super(props);
    Object.assign(this.state, { places: [], loading: false });
    this.connect('application', ({ language, utcOffset }) => ({ language, utcOffset }), ifChanged);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.#isShown = true;
    this.#scheme.addEventListener('change', this.#redraw);
    void this.#load();
  }

  override componentDidUpdate(): void {
    if (this.#drawing && !this.#isDrawn()) this.#redraw();
  }

  override componentWillUnmount(): void {
    this.#scheme.removeEventListener('change', this.#redraw);
    this.#drawing?.destroy();
    this.#drawing = undefined;
    this.#isShown = false;
    super.componentWillUnmount();
  }

  async #load(): Promise<void> {
    try {
      const { ChartDrawing } = await lateFile(() => import('./chartDrawing.ts'), {
        isWanted: () => this.#isShown,
        isPatient: true,
      });
      // Gone again, or come back meanwhile.
      if (!this.#isShown || this.#drawing) return;
      this.#drawing = new ChartDrawing(this.#canvas.current!, this.#theme, () => {
        // Without a strip nothing is read until a finger comes, also when the phone is turned.
        if (this.state.places.length > 0) this.#readAt(this.#position);
      });
      this.#redraw();
    } catch (error) {
      log.error('The chart could not be drawn', error);
    }
  }

  #isDrawn(): boolean {
    const { options } = this.props;
    const { language, utcOffset } = this.state;
    const drawn = this.#drawn;
    return (
      drawn?.language === language &&
      drawn.utcOffset === utcOffset &&
      (drawn.options === options ||
        (isSameWindow(drawn.options, options) && haveSameSeries(drawn.options.series, options.series)))
    );
  }

  #redraw = () => {
    if (!this.#drawing) return;
    const { options } = this.props;
    const { language, utcOffset } = this.state;
    if (this.#drawn && !isSameWindow(this.#drawn.options, options)) {
      this.#range = whole;
      this.#isChosen = false;
      this.#before = undefined;
    }
    this.#drawn = { options, language, utcOffset };
    this.#drawing.draw(options, this.#range);
    if (this.#isChosen) this.#readAt(this.#position);
    // As far as there is a place for it.
    else if (options.buttonChart) this.#readLatest();
    else this.setState({ places: [] });
  };

  /** A veil over the chart, while other data is on its way. */
  showLoading(): void {
    this.setStateIfMounted({ loading: true });
  }

  hideLoading(): void {
    this.setStateIfMounted({ loading: false });
  }

  // Reading values

  #readAt(position: number): (ChartPlace | undefined)[] {
    if (!this.#drawing) return [];
    const { left, right } = this.#drawing.area;
    this.#position = Math.min(1, Math.max(0, position));
    const places = this.#drawing.reading.pointsAt(left + (right - left) * this.#position);
    this.setState({ places });
    return places;
  }

  #choose(position: number): void {
    const places = this.#readAt(position);
    this.#isChosen = !places.some((place) => place && place.x === this.#drawing!.reading.latest);
  }

  #readLatest(): void {
    if (!this.#drawing) return;
    const { area, reading } = this.#drawing;
    const { latest } = reading;
    // It may lie beside what is zoomed in.
    this.#readAt(latest === undefined ? this.#position : (latest - area.left) / (area.right - area.left));
  }

  #positionOf({ clientX }: PointerEvent): number {
    const { left, right } = this.#drawing!.area;
    return (clientX - this.#canvas.current!.getBoundingClientRect().left - left) / (right - left);
  }

  #onPointer = (event: PointerEvent) => {
    if (!this.#drawing) return;
    if (event.type === 'pointerdown') this.#cameDown = event.timeStamp;
    if (event.type === 'pointerdown' && this.#fingers.size === 0) {
      const isRead = this.state.places.length > 0;
      this.#before = { position: this.#position, isChosen: this.#isChosen, isRead };
    }
    const position = this.#positionOf(event);
    if (event.type === 'pointerdown' || this.#fingers.has(event.pointerId)) {
      this.#fingers.set(event.pointerId, position);
    }
    const [first, second] = this.#fingers.values();
    if (first === undefined || second === undefined) {
      this.#choose(position);
      return;
    }
    const [from, to] = this.#range;
    if (event.type === 'pointerdown') {
      this.#pinched = [first, second].map((each) => from + (to - from) * each);
      return;
    }
    const [left, right] = this.#pinched as [number, number];
    const width = Math.abs(second - first) < narrowest ? to - from : (right - left) / (second - first);
    this.#zoomTo(left - width * first, width);
  };

  #onPointerEnd = ({ pointerId }: PointerEvent) => void this.#fingers.delete(pointerId);

  /** The finger scrolls the page: it never meant to read. */
  #onPointerCancel = (event: PointerEvent) => {
    this.#onPointerEnd(event);
    if (!this.#before) return;
    const { position, isChosen, isRead } = this.#before;
    this.#isChosen = isChosen;
    if (isRead) this.#readAt(position);
    else this.setState({ places: [] });
  };

  /** Where the first tap has read a value, the second one comes closer. The next two show all again. */
  #onTap = ({ timeStamp: time, clientX: x, clientY: y }: MouseEvent) => {
    const last = this.#lastTap;
    const isSecond =
      last &&
      // A screen reader clicks without any finger: the last one came down before.
      inRange(this.#cameDown, last.time, last.time + doubleTap.time) &&
      Math.hypot(x - last.x, y - last.y) < doubleTap.distance;
    // A third one stands for itself.
    this.#lastTap = isSecond ? undefined : { time, x, y };
    if (!isSecond) return;
    const [from, to] = this.#range;
    if (to - from < 1) {
      // What is read stays, wherever it lies among all.
      this.#position = from + (to - from) * this.#position;
      this.#zoomTo(0, 1);
    } else this.#zoom(closer);
  };

  #zoomTo(from: number, wanted: number): void {
    const width = Math.min(1, Math.max(narrowest, wanted));
    const start = Math.min(1 - width, Math.max(0, from));
    this.#range = [start, start + width];
    this.#before = undefined;
    this.#drawing?.showRange(this.#range);
  }

  /** To the next point; beyond the edge of what is zoomed in, that moves on. */
  #step(direction: 1 | -1, x = this.#reading()?.x): void {
    const { left, right } = this.#drawing!.area;
    const place = x ?? left;
    const next = this.#drawing!.reading.nextPoint(place, direction);
    if (next !== undefined) {
      this.#choose((next - left) / (right - left));
      return;
    }
    const [from, to] = this.#range;
    this.#zoomTo(from + ((to - from) / 2) * direction, to - from);
    const moved = (this.#range[0] - from) / (to - from);
    if (moved === 0) return;
    // The figures of another scale may leave the chart another width.
    const { area } = this.#drawing!;
    const position = (place - left) / (right - left) - moved;
    this.#step(direction, area.left + position * (area.right - area.left));
  }

  #zoom(factor: number): void {
    const [from, to] = this.#range;
    const width = (to - from) * factor;
    this.#zoomTo(from + (to - from - width) * this.#position, width);
  }

  readonly #keys: Record<string, () => void> = {
    ArrowLeft: () => this.#step(-1),
    ArrowRight: () => this.#step(1),
    Home: () => this.#choose(0),
    End: () => this.#choose(1),
    '+': () => this.#zoom(0.5),
    '-': () => this.#zoom(2),
  };

  #onKeyDown = (event: KeyboardEvent) => {
    const act = this.#keys[event.key];
    if (!act || !this.#drawing) return;
    event.preventDefault();
    act();
  };

  /** The point that is read, of all series the one nearest to the finger. With a day, the others are read as of then. */
  #reading(): ChartPlace | undefined {
    if (!this.#drawing) return undefined;
    const { left, right } = this.#drawing.area;
    const x = left + (right - left) * this.#position;
    const places = this.state.places.filter((place) => place !== undefined);
    return places.find(({ day }) => day) ?? minBy(places, (place) => Math.abs(place.x - x));
  }

  // Drawing

  /** As exact as the most exact of the points. What is drawn by its days has no time of the clock. */
  #timeText(time: number, points: readonly ShownPoint[]): string {
    const { series } = this.props.options;
    const isOfDay = points.some((shown) => shown.day);
    const ranges = points.map((shown) => series[shown.series]!.pointRange);
    return getPointTimeText(time, isOfDay ? day : Math.min(...ranges));
  }

  #told(points: readonly ShownPoint[]): string {
    return getTooltipRows(this.props.options, points)
      .map(({ name, parts }) => `${spaced(name)} ${parts.join(' ')}`)
      .join('; ');
  }

  #description(): string {
    const { options } = this.props;
    const points = options.series.flatMap(({ data }, series): ShownPoint[] => {
      const point = data.findLast(([, value]) => !Number.isNaN(value));
      return point ? [{ series, point }] : [];
    });
    if (points.length === 0) return coreLocalise('NoDataTag');
    const latest = Math.max(...points.map(({ point }) => point[0]));
    return `${this.#timeText(latest, points)}; ${this.#told(points)}`;
  }

  #tooltip() {
    const { options } = this.props;
    const reading = this.#reading();
    const points = this.state.places.flatMap((place, series): ShownPoint[] =>
      place && options.series[series] ? [{ series, ...place }] : [],
    );
    return reading && { points, time: this.#timeText(reading.point[0], points) };
  }

  override render() {
    const { options } = this.props;
    const { places, loading } = this.state;
    const { chart, series, hideTooltip, buttonChart, seriesNames } = options;
    const reading = this.#reading();
    const tooltip = hideTooltip ? undefined : this.#tooltip();
    const isEmpty = series.every(({ data }) => data.length === 0);
    const area = this.#drawing?.area;
    const handlers = hideTooltip
      ? {}
      : {
          onPointerDown: this.#onPointer,
          onPointerMove: this.#onPointer,
          onPointerUp: this.#onPointerEnd,
          onPointerCancel: this.#onPointerCancel,
          // A mouse may be released elsewhere.
          onPointerLeave: this.#onPointerEnd,
          onClick: this.#onTap,
        };
    const table = tooltip && <ChartTooltip options={options} colours={this.#theme.colours} {...tooltip} />;
    return (
      <div
        className={classes('chart_container', loading && 'loading', !hideTooltip && 'readable')}
        {...handlers}
      >
        {buttonChart && (
          // As many lines as there may be, so that nothing moves while the finger does. One alone is larger.
          <div
            className={classes('chart_values', seriesNames.length === 1 && 'single')}
            style={{ minHeight: `${Math.max(3, (seriesNames.length + 1) * 1.25)}rem` }}
          >
            {table}
          </div>
        )}
        <div className="chart_area" style={{ height: this.#theme.height ?? chart?.height ?? 300 }}>
          {/* Without names it only illustrates the text beside it. */}
          <canvas
            ref={this.#canvas}
            role="img"
            aria-hidden={!seriesNames.some(Boolean)}
            aria-label={this.#description()}
          />
          {isEmpty && <div className="chart_no_data">{coreLocalise('NoDataTag')}</div>}
          {!hideTooltip && reading && (
            <>
              <div
                className={classes('chart_crosshair', this.#theme.dashedCrosshair && 'dashed')}
                style={{ translate: `${reading.x}px`, top: area?.top }}
              />
              {places.map(
                (place, index) =>
                  place &&
                  series[index]?.type !== 'column' && (
                    <div
                      key={index}
                      className="chart_dot"
                      style={{ translate: `${place.dotX ?? place.x}px ${place.y}px` }}
                    />
                  ),
              )}
            </>
          )}
          {!buttonChart && table}
        </div>
        {buttonChart && !isEmpty && (
          <div
            className="chart_strip"
            // As long as the chart, so it waits for that.
            style={area ? { marginInline: `${area.left}px calc(100% - ${area.right}px)` } : { opacity: 0 }}
            role="slider"
            tabIndex={0}
            aria-label={coreLocalise('ChartStripTag')}
            aria-valuenow={Math.round(this.#position * 100)}
            aria-valuetext={tooltip && `${tooltip.time}; ${this.#told(tooltip.points)}`}
            onKeyDown={this.#onKeyDown}
          >
            {reading && <div className="chart_knob" style={{ translate: `${reading.x - area!.left}px` }} />}
          </div>
        )}
      </div>
    );
  }
}

import { BarController, type BarElement } from 'chart.js';
import { sortBy } from 'es-toolkit';
import { day } from '../../data/domain/time.ts';
import type { ChartSeries } from '../reportSeries.ts';

declare module 'chart.js' {
  interface ChartTypeRegistry {
    column: ChartTypeRegistry['bar'];
  }
}

/** What a row of columns is drawn from, beside its points. */
export type ColumnOptions = Pick<ChartSeries, 'pointRange'> & {
  /** Of the period. */
  start: number;
  end: number;
  /** Which columns take in turn. */
  fills: readonly CanvasGradient[];
  /** Only of a row that stands pale behind the others: that of a line at the end of each column. */
  lineColour?: string;
};

/** In pixels. */
const narrowest = 2;
const narrowestRound = 7;
const largestCorner = 4;
const lineWidth = 3;
/** On both sides of a line: it may lie on a column of any colour. */
const lineGap = 2;

/** How opaque a row is that stands behind the others. */
const paleness = 0.26;

/** As a part of the usual time: also a month of 31 days and a day of 25 hours reach the next one. */
const longest = 1.05;

export const columnEnd = (time: number, next: number, pointRange: number): number =>
  next <= time + longest * pointRange ? next : time + pointRange;

interface Column extends BarElement {
  width: number;
  height: number;
  /** Where it stands; `y` is its end. */
  base: number;
  /** Of columns upon each other only the last one has an end of its own. */
  enableBorderRadius: boolean;
  fill: CanvasGradient;
  pointRange: number;
  lineColour?: string;
}

/** How high its end stands, or how low below zero. One upon others ends further out than it is high. */
const endOf = ({ y, base }: Column): number => (y < base ? -y : y);

/** Of one pixel, solid at its end. Each column stretches it to its own height. */
export function columnGradient(
  context: CanvasRenderingContext2D,
  colour: string,
  paler: string,
): CanvasGradient {
  const gradient = context.createLinearGradient(0, 0, 0, 1);
  gradient.addColorStop(0, paler);
  gradient.addColorStop(0.9, colour);
  return gradient;
}

function drawColumn(context: CanvasRenderingContext2D, column: Column, mayHide: boolean): void {
  const { x, y, base, width, height, enableBorderRadius, fill, lineColour } = column;
  const [left, right] = [x - width / 2, x + width / 2];
  const isRound = enableBorderRadius && width >= narrowestRound && !lineColour;
  const corner = isRound ? Math.min(largestCorner, width / 3, height) : 0;
  context.save();
  context.beginPath();
  context.moveTo(left, base);
  context.arcTo(left, y, right, y, corner);
  context.arcTo(right, y, right, base, corner);
  context.lineTo(right, base);
  context.translate(0, base);
  context.scale(1, y - base);
  // The colour of what stands behind would shine through.
  if (mayHide) context.clearRect(left, 0, width, 1 - corner / height);
  if (lineColour) context.globalAlpha = paleness;
  context.fillStyle = fill;
  context.fill();
  context.restore();
}

/** At the ends of a row. Zero has one, too: only a missing value has none. */
function drawLines(context: CanvasRenderingContext2D, row: readonly Column[], colour: string): void {
  // Neighbours share one where their own would be dots. From day to day, it would go up and down too much.
  const isShared = row.some(({ width, pointRange }) => width < narrowestRound && pointRange < day);
  let reached = -Infinity;
  context.save();
  context.beginPath();
  for (const { x, y, base, width } of row) {
    if (Number.isNaN(y)) continue;
    const [left, right] = [x - width / 2, x + width / 2];
    // Within its column, unless that is lower than a line.
    const top = y > base ? Math.max(base, y - lineWidth) : Math.min(base - lineWidth, y);
    const middle = top + lineWidth / 2;
    // Sides that touch can differ by a rounding error.
    if (!isShared || left - reached > 0.5) context.moveTo(left, middle);
    context.lineTo(isShared ? x : right, middle);
    reached = right;
  }
  context.lineJoin = 'round';
  context.lineWidth = lineWidth + 2 * lineGap;
  context.globalCompositeOperation = 'destination-out';
  context.stroke();
  context.lineWidth = lineWidth;
  context.globalCompositeOperation = 'source-over';
  context.strokeStyle = colour;
  context.stroke();
  context.restore();
}

/** Columns that begin at their time and are as wide as the time they stand for. */
export class ColumnController extends BarController {
  static override id = 'column';

  override updateElements(columns: any[], start: number, count: number, mode: any): void {
    super.updateElements(columns, start, count, mode);
    const { xScale, _parsed: points } = this._cachedMeta as any;
    const options = this.getDataset() as unknown as ColumnOptions;
    const { pointRange, start: first, end, fills, lineColour } = options;
    const density = this.chart.currentDevicePixelRatio;
    // Within a pixel a pale line would part columns that touch.
    const onPixel = (place: number) => Math.round(place * density) / density;
    const sideAt = (time: number) => onPixel(xScale.getPixelForValue(time));
    for (let index = start; index < start + count; index++) {
      const time = points[index].x;
      const left = sideAt(time);
      const right = sideAt(columnEnd(time, points[index + 1]?.x ?? end, pointRange));
      const width = Math.max(narrowest, right - left);
      const { y, base } = columns[index];
      // By time: upon each other, some may be missing.
      const fill = fills.at(Math.round((time - first) / pointRange) % fills.length);
      const place = { x: left + width / 2, width, y: onPixel(y), base: onPixel(base) };
      Object.assign(columns[index], place, { fill, pointRange, lineColour });
    }
  }

  /**
   * One series draws for all: in each place the lowest end stands in front, whichever series it belongs to, but all that
   * is pale stands behind what is solid.
   */
  override draw(): void {
    const { chart, _cachedMeta: own } = this;
    const metas = chart.getSortedVisibleDatasetMetas().filter(({ type }) => type === own.type);
    if (metas[0] !== own) return;
    const rows = metas.map(({ data }) => data as unknown as Column[]);
    // Neither zero nor a missing value has any.
    const columns = rows.flat().filter(({ height }) => height > 0);
    const isInFront = ({ lineColour }: Column) => !lineColour;
    for (const column of sortBy(columns, [isInFront, (each) => -endOf(each)])) {
      drawColumn(chart.ctx, column, rows.length > 1);
    }
    for (const row of rows.toReversed()) {
      const colour = row[0]?.lineColour;
      if (colour) drawLines(chart.ctx, row, colour);
    }
  }
}

/*
 * Computes a picture pixel by pixel and packs it as a PNG, with only zlib to help. What holds for
 * the whole picture, such as hills and brightness, is settled once in a view. Each pixel is tested
 * against the caption first; without ink there, colourAt picks its colour from the position as a
 * share of width and height. The rows are then deflated and wrapped into chunks.
 */
import { crc32, deflateSync } from 'node:zlib';
import { chance } from './chance.ts';
import { sunTimes } from './sun.ts';

type Colour = [red: number, green: number, blue: number];

/** Three by five dots a sign, a row in each digit of three bits. */
const signs: Record<string, string> = {
  0: '75557',
  1: '26227',
  2: '71747',
  3: '71717',
  4: '55711',
  5: '74717',
  6: '74757',
  7: '71122',
  8: '75757',
  9: '75717',
  ':': '02020',
  '.': '00002',
  ' ': '00000',
};

/** Of the caption, in dots: the app rounds the corners. */
const edge = 7;

/**
 * Share 0 gives the first colour, 1 the second. Fractions remain, and are cut off when the pixel
 * is stored as bytes.
 */
const mix = (from: Colour, to: Colour, share: number): Colour =>
  from.map((value, index) => value + (to[index]! - value) * share) as Colour;

const night = {
  sky: [18, 24, 42],
  far: [16, 22, 34],
  near: [24, 32, 34],
  wall: [46, 48, 58],
} satisfies Record<string, Colour>;
const day: Record<keyof typeof night, Colour> = {
  sky: [150, 196, 226],
  far: [112, 146, 118],
  near: [134, 164, 98],
  wall: [226, 214, 196],
};

/** 0 at night, 1 by day, between them for half an hour. */
function light(time: number): number {
  const [rise, set] = sunTimes(time);
  // The nearer sun time counts, negative outside the day: 15 minutes before sunrise gives -0.5 and
  // so 0, sunrise 0.5, 15 minutes later 1.
  const share = Math.min(time - rise, set - time) / 1_800_000;
  return Math.min(1, Math.max(0, share + 0.5));
}

interface View {
  /** A house, else a garden. */
  isHouse: boolean;
  /** Lamps burn behind its windows. */
  isLit: boolean;
  hills: number;
  brightness: number;
}

/**
 * The first match wins, so what stands in front is tested first; y grows downwards.
 */
function colourAt(x: number, y: number, { isHouse, isLit, hills, brightness }: View): Colour {
  const tone = (name: keyof typeof night) => mix(night[name], day[name], brightness);
  const hill = 0.52 + 0.05 * Math.sin(x * 5 + hills);
  // Half the roof's width: 0 at y 0.1, 0.272 at 0.26, so it juts out over walls that reach 0.22 to
  // each side.
  const gable = (y - 0.1) * 1.7;
  if (isHouse && y <= 0.26 && Math.abs(x - 0.52) < gable) return mix([38, 30, 36], [156, 84, 62], brightness);
  if (isHouse && x > 0.3 && x < 0.74 && y > 0.26 && y < 0.82) {
    const inDoor = x > 0.47 && x < 0.58 && y > 0.5;
    if (inDoor) return mix([92, 52, 30], [150, 88, 52], brightness);
    const inWindow = Math.abs(x - 0.38) < 0.045 || Math.abs(x - 0.665) < 0.045;
    if (inWindow && y > 0.4 && y < 0.56)
      return mix(isLit ? [250, 196, 96] : [28, 34, 48], [126, 158, 178], brightness);
    return tone('wall');
  }
  if (!isHouse && Math.hypot((x - 0.68) * 1.7, y - 0.4) < 0.2)
    return mix([18, 36, 28], [76, 128, 66], brightness);
  // The trunk begins inside the crown, which reaches down to 0.6 and hides it because it is tested
  // first.
  if (!isHouse && Math.abs(x - 0.68) < 0.018 && y > 0.5 && y < 0.8)
    return mix([30, 24, 22], [104, 74, 50], brightness);
  if (y > 0.78) return tone('near');
  if (y > hill) return tone('far');
  return mix(tone('sky'), mix([40, 40, 60], [240, 232, 214], brightness), y / hill);
}

/**
 * The length counts the data alone, but the checksum covers the type too.
 */
function chunk(type: string, data: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(type), data]);
  const length = Buffer.alloc(4);
  const check = Buffer.alloc(4);
  length.writeUInt32BE(data.length);
  check.writeUInt32BE(crc32(body));
  return Buffer.concat([length, body, check]);
}

interface Shot extends Pick<View, 'isHouse' | 'isLit'> {
  camera: string;
  time: number;
  caption: string;
  width: number;
}

/** A PNG of a camera's view in the light of that time, with a caption in its corner. */
export function drawPicture({ camera, time, caption, width, ...shown }: Shot): Buffer {
  const height = Math.round((width * 9) / 16);
  const dot = Math.max(1, Math.round(width / 160));
  const view = { ...shown, hills: chance(camera) * 6, brightness: light(time) };
  // Each row begins with a filter byte, left at 0 for no filter; hence the extra 1 here and in the
  // offsets below.
  const rows = Buffer.alloc(height * (width * 3 + 1));
  // A sign takes four columns. In the fourth the shift is by -1, which JavaScript treats as 31, so
  // the gap stays blank.
  const isInk = (x: number, y: number) => {
    const column = Math.floor(x / dot) - edge;
    const row = Math.floor(y / dot) - edge;
    const sign = signs[caption[Math.floor(column / 4)] ?? ''];
    return row >= 0 && row < 5 && column >= 0 && sign && (Number(sign[row]) >> (2 - (column % 4))) & 1;
  };
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const colour = isInk(x, y) ? [255, 255, 255] : colourAt(x / width, y / height, view);
      rows.set(colour, y * (width * 3 + 1) + 1 + x * 3);
    }
  }
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  header.set([8, 2], 8);
  return Buffer.concat([
    Buffer.from([137, 80, 78, 71, 13, 10, 26, 10]),
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(rows)),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}

/*
 * Draws map tiles as SVG and looks up addresses in a short fixed list. A tile is computed from its
 * zoom and position alone, without knowing its neighbours, so whatever crosses an edge must come
 * out the same on both sides. Suggestions and geocoding search the list by text, while the reverse
 * lookup picks the nearest place.
 */
import { chance } from '../home/chance.ts';
import { Answer, type Request } from '../server/answers.ts';
import type { Handler } from '../server/routes.ts';

const size = 256;

/**
 * Streets of every level run at odd multiples of a fraction of the world, a little out of line: so they meet at the
 * edges of the tiles and stay where they are while somebody zooms.
 */
function streets(axis: 'x' | 'y', zoom: number, tile: number): string {
  const lines: string[] = [];
  for (const [depth, width] of [
    [0, 12],
    [1, 7],
    [2, 3],
  ]) {
    const parts = 2 ** (zoom + depth);
    const first = tile * 2 ** depth;
    // Goes past the tile's edges because the shift can carry a street over them: with a depth of
    // 0, tile 2 tries 1 to 4, and street 3 may land at 2.75, inside the tile.
    for (let index = first - 1; index <= first + 2 ** depth + 1; index++) {
      // An even index falls on a coarser level: 2 of 8 parts is 1 of 4.
      if (index % 2 === 0) continue;
      // The key names level and index, not the tile. Neighbouring tiles thus ask for the same
      // street, as do zoom 3 with depth 1 and zoom 4 with depth 0.
      const shift = (chance(`${axis}${zoom + depth}/${index}`) - 0.5) * 0.5;
      // From parts of the world to tiles, then to pixels within this one: 2.75 in tile 2 gives
      // 0.75 * 256 = 192.
      const at = (((index + shift) / parts) * 2 ** zoom - tile) * size;
      const line = axis === 'x' ? `M${at} 0V${size}` : `M0 ${at}H${size}`;
      lines.push(`<path d="${line}" stroke-width="${width}"/>`);
    }
  }
  return lines.join('');
}

function drawTile({ params }: Request): Answer {
  // parseInt stops at the first character that is no digit, so "5.png" is 5; what is no number
  // becomes 0.
  const [zoom, x, y] = [params.z, params.x, params.y].map((text) => Number.parseInt(text, 10) || 0);
  const ground = chance(`${zoom}/${x}/${y}`) > 0.85 ? '#d3e3c3' : '#ece8df';
  const roads = streets('x', zoom, x) + streets('y', zoom, y);
  const picture = `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}"><path fill="${ground}" d="M0 0h${size}v${size}H0z"/><g stroke="#fff">${roads}</g></svg>`;
  return new Answer(picture, 'image/svg+xml', 200, { 'Cache-Control': 'max-age=86400' });
}

const places = [
  ['Lindenweg 7, 10115 Berlin', '10115', 52.5321, 13.3849],
  ['Lindenweg 12, 10115 Berlin', '10115', 52.5329, 13.3861],
  ['Gartenstraße 3, 20095 Hamburg', '20095', 53.5503, 10.0007],
  ['Am Markt 1, 80331 München', '80331', 48.1372, 11.5756],
  ['Hafenstraße 20, 50667 Köln', '50667', 50.9384, 6.9599],
] as const;

/**
 * A given location replaces that of the place: the reverse lookup returns the point asked for,
 * with the nearest address.
 */
function answerWith(found: readonly (typeof places)[number][], location?: { lat: number; lng: number }) {
  return {
    status: found.length > 0 ? 'OK' : 'ZERO_RESULTS',
    results: found.map(([formattedAddress, postCode, lat, lng]) => ({
      formattedAddress,
      components: [
        { types: ['postal_code'], longName: postCode },
        { types: ['country'], longName: 'Deutschland' },
      ],
      location: location ?? { lat, lng },
    })),
  };
}

const matching = ({ query }: Request) => {
  const text = (query.get('text') ?? '').trim().toLowerCase();
  // Every address includes the empty text, so without this check an empty search would find all
  // places.
  return text ? places.filter(([address]) => address.toLowerCase().includes(text)) : [];
};

/** Map tiles and addresses of a small made-up country. */
export const map: Record<string, Handler<Request>> = {
  'GET :z/:x/:y': drawTile,
  'GET suggest': (request) => matching(request).map(([description]) => ({ description })),
  'GET geocode': (request) => answerWith(matching(request)),
  'GET reverse': ({ query }) => {
    const [lat, lng] = [Number(query.get('lat')), Number(query.get('lng'))];
    // In degrees, not metres: it only ranks the places.
    const distance = ([, , placeLat, placeLng]: (typeof places)[number]) =>
      Math.hypot(placeLat - lat, placeLng - lng);
    return answerWith(places.toSorted((a, b) => distance(a) - distance(b)).slice(0, 1), { lat, lng });
  },
};

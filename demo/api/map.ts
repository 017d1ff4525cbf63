/*
 * Draws map tiles as SVG and looks up addresses in a fixed list. A tile is computed from its zoom
 * and position alone, with chance fed by text keys in place of stored map data. Searches by text
 * and by position both end in answerWith, which gives them the same form.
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
  ] as const) {
    const parts = 2 ** (zoom + depth);
    const first = tile * 2 ** depth;
    // Goes one step beyond the tile on either side, since a street of the neighbour may be shifted
    // or reach across the edge with its width.
    for (let index = first - 1; index <= first + 2 ** depth + 1; index++) {
      // 2/4 of the world is 1/2, which belongs to the coarser level and would get a second shift
      // here.
      if (index % 2 === 0) continue;
      // The key names level and index but not the tile, so neighbouring tiles ask for the same
      // street with the same key.
      const shift = (chance(`${axis}${zoom + depth}/${index}`) - 0.5) * 0.5;
      // From a fraction of the world to pixels in this tile: at zoom 1 and depth 1, tile 1 has
      // index 3 of 4 parts. Without a shift that is 3/4 * 2 - 1 = 0.5, so the street runs at 128,
      // the middle.
      const at = (((index + shift) / parts) * 2 ** zoom - tile) * size;
      const line = axis === 'x' ? `M${at} 0V${size}` : `M0 ${at}H${size}`;
      lines.push(`<path d="${line}" stroke-width="${width}"/>`);
    }
  }
  return lines.join('');
}

/**
 * Reads the leading digits, so "12.png" gives 12; text without any gives 0.
 */
const whole = (text: string) => Number.parseInt(text, 10) || 0;

function drawTile({ params }: Request): Answer {
  const [zoom, x, y] = [whole(params.z), whole(params.x), whole(params.y)];
  const ground = chance(`${zoom}/${x}/${y}`) > 0.85 ? '#d3e3c3' : '#ece8df';
  const roads = streets('x', zoom, x) + streets('y', zoom, y);
  const picture = `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}"><path fill="${ground}" d="M0 0h${size}v${size}H0z"/><g stroke="#fff">${roads}</g></svg>`;
  // Clients may keep a tile for a day, 86400 seconds.
  return new Answer(picture, 'image/svg+xml', 200, { 'Cache-Control': 'max-age=86400' });
}

const places = [
  ['Lindenweg 7, 10115 Berlin', '10115', 52.5321, 13.3849],
  ['Lindenweg 12, 10115 Berlin', '10115', 52.5329, 13.3861],
  ['Gartenstraße 3, 20095 Hamburg', '20095', 53.5503, 10.0007],
  ['Am Markt 1, 80331 München', '80331', 48.1372, 11.5756],
  ['Hafenstraße 20, 50667 Köln', '50667', 50.9384, 6.9599],
  ['Gartenstraße 18, 10115 Berlin', '10115', 52.5405, 13.4044],
  ['Seestraße 45, 13347 Berlin', '13347', 52.5532, 13.3561],
  ['Parkallee 9, 28209 Bremen', '28209', 53.0864, 8.8284],
  ['Kirchplatz 2, 30159 Hannover', '30159', 52.3721, 9.7353],
  ['Bergweg 11, 01067 Dresden', '01067', 51.0521, 13.7312],
  ['Lindenweg 3, 04109 Leipzig', '04109', 51.3402, 12.3713],
  ['Mühlgasse 5, 99974 Mühlhausen', '99974', 51.2092, 10.4521],
  ['Am Brunnen 8, 60311 Frankfurt am Main', '60311', 50.1117, 8.6821],
  ['Weinbergstraße 30, 70173 Stuttgart', '70173', 48.7789, 9.1801],
  ['Rosenweg 14, 90403 Nürnberg', '90403', 49.4551, 11.0779],
  ['Waldstraße 6, 79098 Freiburg', '79098', 47.9961, 7.8494],
] as const;

function answerWith(found: readonly (typeof places)[number][]) {
  return {
    status: found.length > 0 ? 'OK' : 'ZERO_RESULTS',
    results: found.map(([formattedAddress, postCode, lat, lng]) => ({
      formattedAddress,
      components: [
        { types: ['postal_code'], longName: postCode },
        { types: ['country'], longName: 'Deutschland' },
      ],
      location: { lat, lng },
    })),
  };
}

const matching = ({ query }: Request) => {
  const text = (query.get('text') ?? '').trim().toLowerCase();
  // Blank text finds nothing; without the check it would match every address.
  return text ? places.filter(([address]) => address.toLowerCase().includes(text)) : [];
};

/** In degrees. Further from every address there is only forest and sea. */
const reach = 0.8;

/** Map tiles and addresses of a small made-up country. */
export const map: Record<string, Handler<Request>> = {
  'GET :z/:x/:y': drawTile,
  'GET suggest': (request) => matching(request).map(([description]) => ({ description })),
  'GET geocode': (request) => answerWith(matching(request)),
  'GET reverse': ({ query }) => {
    // A missing coordinate becomes 0, which is out of reach of every place and leads to
    // ZERO_RESULTS.
    const [lat, lng] = [Number(query.get('lat')), Number(query.get('lng'))];
    // Measured in plain degrees, not kilometres: a degree of longitude counts as much as one of
    // latitude.
    const distance = ([, , placeLat, placeLng]: (typeof places)[number]) =>
      Math.hypot(placeLat - lat, placeLng - lng);
    const near = places.filter((place) => distance(place) < reach);
    // At most the nearest place is given: 52.53 and 13.39 lead to the second entry of the list,
    // about 0.005 degrees away.
    return answerWith(near.toSorted((a, b) => distance(a) - distance(b)).slice(0, 1));
  },
};

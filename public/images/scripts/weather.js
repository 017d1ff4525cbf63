/** Without a box it fills the stage. */
const drawing = (draw, box = [0, 0, 1024, 155], opacity = 1) => ({ draw, box, style: { opacity } });

/** Light around the sun. It grows by its scale, which costs a phone nothing; so its line grows, too. */
const ring = (clock, scale, opacity) => ({
  box: [382, -177, 368, 368],
  style: { boxSizing: 'border-box', border: '3px solid #fff', borderRadius: '50%' },
  clock,
  move: { scale, opacity },
});

const clouds = {
  1: ['weather#GR_ORX_WEATHER_2_Bright-02', 85000, -2541],
  2: ['weather#GR_ORX_WEATHER_2_Bright-03', 95000, -2522],
  3: ['weather#GR_ORX_WEATHER_2_Bright-04', 91000, -2695],
};
/** Crosses the strip from right to left. `left` and `top` are those of its box before it is scaled. */
function cloud(kind, left, top, scale, opacity, start, timeline) {
  const [name, length, way] = clouds[kind];
  const clock = { length, start, ...timeline };
  return {
    ...drawing(name, [left, top, 380, 260]),
    style: { scale, opacity },
    clock,
    move: { left: [[0, clock.length, left, left + way * scale]] },
  };
}

/** Lines that creep to the left while they swell and fade. */
const haze = {
  box: [-177, 24, 3473, 175],
  clock: { length: 179000, repeat: 0 },
  move: { left: [[0, 179000, -177, -1901]] },
  parts: [
    {
      ...drawing('weather#GR_ORX_WEATHER_3_Fog_lines', [0, 0, 3473, 175]),
      clock: { length: 18000, repeat: 0 },
      move: {
        opacity: [
          [0, 4909, 0.25, 0.46],
          [4909, 13091, 0.46, 0.09],
          [13091, 18000, 0.09, 0.25],
        ],
      },
    },
  ],
};

/** A sheet of drops or crystals. */
const fall = (name, start, left = 0) => ({
  ...drawing(name, [left, -13, 1031, 182]),
  clock: { length: 1800, repeat: 0, start },
  move: {
    place: [[0, 1800, [left, -13], [left + 44, 132]]],
    opacity: [
      [0, 1000, 0, 1],
      [1439, 1800, 1, 0],
    ],
  },
});

/** Whatever began in the midst of its timeline begins there again and again. */
function againEvery(time) {
  if (lessMotion.matches) return;
  addEventListener('load', () =>
    setInterval(() => clocks.filter(({ start }) => start).forEach((clock) => clock.run(clock.start)), time),
  );
}

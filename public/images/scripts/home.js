/** An evening at home with the cat. The lamps go on and off, something is cooked, the shutter comes down. */
const easeInQuart = 'cubic-bezier(0.5, 0, 0.75, 0)';

/**
 * Dark until 3000, since a property has its first value before its first span, and fully lit from
 * 4000 to 30000. Its round is a second shorter than the bedroom's, so the two drift apart from
 * round to round.
 */
const tableLamp = {
  draw: 'home#GR_ORX_WEATHER_0_Katze_tischlampe',
  box: [537, 30, 63, 28],
  clock: { length: 44000, repeat: 0 },
  move: {
    opacity: [
      [3000, 4000, 0, 1],
      [30000, 31000, 1, 0],
    ],
  },
};

/**
 * Shutter and lamp share this clock, so their order holds in each round: the shutter is down at
 * 13350, just before the lamp is at its brightest, and the lamp goes out at 34521, while the
 * shutter is still rising. A span that starts and ends at the same time is a jump.
 */
const bedroom = {
  box: [8, 6, 182, 90],
  clock: { length: 45000, repeat: 0 },
  parts: [
    {
      // Above the window, the shutter is out of sight.
      box: [0, 15, 97, 69],
      style: { overflow: 'clip' },
      parts: [
        {
          draw: 'home#GR_ORX_WEATHER_0_Katze_rolladen',
          box: [0, -55, 97, 69],
          move: {
            top: [
              [7000, 13350, -55, 0],
              [30650, 37000, 0, -55],
            ],
          },
        },
      ],
    },
    {
      draw: 'home#GR_ORX_WEATHER_0_Katze_licht_bett',
      box: [130, 33, 44, 36],
      move: {
        opacity: [
          [9000, 13644, 0, 1, easeInQuart],
          [34521, 34521, 1, 0],
        ],
      },
    },
  ],
};

/** Twice a cord is pulled: the lamp goes out, and on again. */
const pulled = (still, down) =>
  [2000, 10000].flatMap((start) => [
    [start, start + 629, still, down],
    [start + 629, start + 1250, down, still],
  ]);
/**
 * The lamp switches while the cord springs back: pulled from 2000 to 2629, it is up again at 3250,
 * and the light goes out at 2809. The second pull, from 10000 on, lights it at 10843. The cord
 * grows from its top, so that only its lower end follows the grip.
 */
const sideTableLamp = {
  box: [348, 46, 45, 29],
  clock: { length: 18000, repeat: 0, easing: easeInQuart },
  parts: [
    {
      draw: 'home#GR_ORX_WEATHER_0_Katze_licht_beistelltisch',
      box: [0, 0, 45, 29],
      move: {
        opacity: [
          [2809, 2809, 1, 0],
          [10843, 10843, 0, 1],
        ],
      },
    },
    {
      draw: 'home#GR_ORX_WEATHER_0_Katze_licht_beistelltisch_leine',
      box: [18, 13, 20, 8],
      style: { transformOrigin: 'top' },
      move: { scale: pulled('1 1', '1 1.375') },
    },
    {
      draw: 'home#GR_ORX_WEATHER_0_Katze_licht_beistelltisch_griff',
      box: [22, 16, 12, 8],
      move: { top: pulled(16, 18) },
    },
  ],
};

/**
 * The heat's own clock fits this one: it starts at 1000, so at 3000 here it has reached 4000, the
 * beginning of a round of 2000. As 28000 is a multiple of 2000, this holds in later rounds, too.
 */
const kitchen = {
  box: [864, 74, 1, 3],
  clock: { length: 28000, repeat: 0 },
  parts: [
    {
      box: [0, 0, 1, 3],
      style: { background: 'white' },
      move: {
        rotate: [
          [2000, 3000, 0, 60],
          [15000, 16000, 60, 0],
        ],
      },
    },
    {
      box: [-15, -50, 32, 39],
      // As `shown`, it would keep the processor busy for good.
      move: {
        opacity: [
          [3000, 3000, 0, 1],
          [15500, 15500, 1, 0],
        ],
      },
      parts: [
        {
          draw: 'home#GR_ORX_WEATHER_0_Katze_kueche_hitze',
          box: [0, -2, 32, 39],
          // Begins anew as it appears.
          clock: { length: 2000, repeat: 0, start: 1000 },
          move: {
            place: [
              [0, 1090, [0, -2], [0.62, -6.49]],
              [1090, 2000, [0.62, -6.49], [0, -10.27]],
            ],
            opacity: [
              [0, 250, 0, 1],
              [250, 1500, 1, 0],
            ],
          },
        },
      ],
    },
  ],
};

// The background comes first because later parts lie above it. Nothing moves by this outer
// timeline: whatever moves has its own endless clock, so the evening goes on after 45000.
play({
  stage: 'weather',
  length: 45000,
  parts: [
    { draw: 'home#GR_ORX_WEATHER_0_Katze_background', box: [0, 0, 1024, 155] },
    tableLamp,
    bedroom,
    sideTableLamp,
    kitchen,
  ],
});

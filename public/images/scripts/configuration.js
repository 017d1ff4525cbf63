/** A stored configuration slides onto the unit, where it turns into the answer: its colour and its mark. */
function configuration({ colour, mark, file, answer, sign = {}, fades, ...timeline }) {
  // Both top-level groups take this box. `fit` places each of them by its own, so with two
  // different boxes the unit would slip off its table as the page changes size.
  const box = [473, 214, 333, 339];
  // One box and scale for table and unit, so that they still meet although only the unit's group
  // fades.
  const place = { box: [108, 150, 117, 39], style: { scale: 3.4 } };
  // `timeline` has to bring `length`, where the fade from `fades` on ends. The sheet slides from
  // -279 to 125, the left edge of the answer's box, and is gone at 6000. A `left` or `shown` in
  // `file` replaces those spans as a whole.
  return {
    stage: 'landscape',
    easing: 'ease-in-out',
    repeat: 0,
    ...timeline,
    parts: [
      // It stays between the rounds: without it the picture is a blank card.
      { box, parts: [{ draw: 'setup#tabletop', ...place }] },
      {
        box,
        move: {
          opacity: [
            [500, 1500, 0, 1],
            [fades, timeline.length, 1, 0],
          ],
        },
        parts: [
          { draw: 'setup#unit-alone', ...place },
          {
            box: [-279, 114, 84, 110],
            style: { scale: 1.5 },
            move: { left: [[3000, 4000, -279, 125]], shown: [[0, 6000]], ...file },
            parts: [
              { draw: 'setup#CompatibilityFile', box: [0, 0, 84, 110], style: { color: 'var(--sheet)' } },
              { draw: 'setup#configuration', box: [0, 0, 84, 110] },
            ],
          },
          {
            box: [125, 114, 84, 110],
            style: { scale: 1.5 },
            move: answer,
            parts: [
              { draw: 'setup#CompatibilityFile', box: [0, 0, 84, 110], style: { color: colour } },
              { draw: mark, box: [12, 30, 60, 60] },
            ],
          },
          {
            draw: mark,
            box: [-77, 169, 488, 339],
            move: {
              scale: [
                [4500, 4700, 0.15, 0.25],
                [4700, 5067, 0.25, 0.2],
              ],
              shown: [[4500]],
              ...sign,
            },
          },
        ],
      },
    ],
  };
}

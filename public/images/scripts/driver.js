/** Waves run from the globe to the unit, at the times given; at the end there may be a check mark. */
function driver({ unit, waves, check, ...timeline }) {
  const appears = [[500, 1500, 0, 1]];
  const wave = (start) => ({
    draw: 'setup#wave',
    box: [645, 5, 55.3, 175.92],
    style: { scale: -1 },
    move: { left: [[start, start + 2000, 645, 269, 'ease-out']], opacity: [[start, start + 2000, 1, 0]] },
  });
  return {
    stage: 'landscape',
    easing: 'ease-in-out',
    ...timeline,
    parts: [
      {
        box: [192, 307, 252.63, 186.43],
        move: { opacity: appears },
        parts: [
          // Its table would cover what lies below it.
          unit,
          ...waves.map(wave),
          { draw: 'setup#World', box: [644, -37, 248.78, 248.78] },
          ...(check
            ? [
                {
                  draw: 'setup#check',
                  box: [check, 20, 135, 135],
                  style: { scale: 1.7 },
                  move: { opacity: [[6000, 6500, 0, 1]] },
                },
              ]
            : []),
        ],
      },
    ],
  };
}

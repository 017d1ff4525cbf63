/** The unit from its front, with what its light says and the finger that presses it. */
function button({ group, unit, lights = [], finger, fade, ...timeline }) {
  const [left, top] = unit;
  const appears = { shown: [[500]], opacity: [[500, 1567, 0, 1]] };
  return {
    stage: 'landscape',
    easing: 'ease-in-out',
    repeat: 0,
    ...timeline,
    parts: [
      {
        box: group,
        move: fade ? { opacity: [[...fade, 1, 0]] } : {},
        parts: [
          { draw: 'setup#SHC-SideView', box: [left, top, 116, 38], style: { scale: 2.8 }, move: appears },
          ...lights.map(({ draw, shown, opacity }) => ({
            draw,
            box: [left + 158, top + 12, 6, 7],
            style: { scale: 2.9 },
            move: { shown, ...opacity },
          })),
          ...(finger
            ? [
                {
                  draw: 'setup#Finger',
                  box: [left + 60, finger.top[0][2], 87, 141],
                  style: { scale: -2.8 },
                  move: finger,
                },
              ]
            : []),
        ],
      },
    ],
  };
}

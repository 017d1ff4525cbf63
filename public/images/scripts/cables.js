/**
 * The unit from above, with the cables that go into its back. Each has the times at which it comes and goes in; at
 * `fades` first the cables leave, then the unit.
 */
function cables({ network, power, fades, ...timeline }) {
  const plug = ([comes, enters], tops) => ({
    top: [
      [comes, comes + 1500, tops[0], tops[1]],
      [enters, enters + 1000, tops[1], tops[2]],
      [enters + 1000, enters + 1167, tops[2], tops[3]],
    ],
    opacity: [[fades[0], fades[0] + 1000, 1, 0]],
    // In a higher frame it would hang in from above.
    shown: [[comes]],
  });
  const powerCable = {
    draw: 'setup#netzkstecker_gebogen_long',
    box: [210, -406, 47.17, 96.83],
    style: { scale: 3 },
    move: power && plug(power, [-406, -201, -169, -163]),
  };
  const networkCable = {
    box: [97, -416, 15, 176],
    move: network && plug(network, [-416, -213, -182, -176]),
    parts: [
      { box: [1, -37, 14, 165], style: { background: 'var(--cable)' } },
      { draw: 'setup#Lanstecker_hotsp', box: [0, 148, 15, 28], style: { scale: -3 } },
    ],
  };
  return {
    stage: 'landscape',
    easing: 'ease-in-out',
    repeat: 0,
    ...timeline,
    parts: [
      {
        box: [586, 213, 205, 230],
        parts: [
          ...(power ? [powerCable] : []),
          ...(network ? [networkCable] : []),
          // Hides the ends of the plugs.
          { box: [64, 0, 141, 102], style: { background: 'var(--stage)' } },
          {
            draw: 'setup#SHC_TOP_hotsp',
            box: [0, 113, 117, 117],
            style: { scale: 3 },
            move: {
              opacity: [
                [500, 1500, 0, 1],
                [fades[1], timeline.length, 1, 0],
              ],
            },
          },
        ],
      },
    ],
  };
}

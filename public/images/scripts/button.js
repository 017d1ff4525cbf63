/**
 * The unit from its front: when its light is orange and green, when a finger comes to press it, when all of it fades.
 * By `appears` the unit is there.
 */
function button({ appears, orange = [], green = [], finger, fades, ...timeline }) {
  const opacity = [[500, appears, 0, 1]];
  const light = (draw, shown) => ({
    draw,
    box: [421, 377, 6, 7],
    style: { scale: 2.9 },
    move: { shown, opacity },
  });
  const hand = (start) => ({
    draw: 'setup#Finger',
    box: [323, -268, 87, 141],
    style: { scale: -2.8 },
    move: {
      top: [
        [start, start + 1500, -268, 116],
        [start + 1633, start + 1767, 116, 126],
        [start + 2300, start + 3800, 126, -268],
      ],
      // In a higher frame it would hang in from above.
      shown: [[start, start + 3800]],
    },
  });
  const box = [319, 0, 654, 628];
  const place = { box: [263, 365, 116, 38], style: { scale: 2.8 } };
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
        move: fades ? { opacity: [[fades, timeline.length, 1, 0]] } : {},
        parts: [
          { draw: 'setup#unit-alone', ...place, move: { opacity } },
          light('setup#greenshc_ring_ORANGE', orange),
          light('setup#greenshc_ring_', green),
          ...(finger ? [hand(finger)] : []),
        ],
      },
    ],
  };
}

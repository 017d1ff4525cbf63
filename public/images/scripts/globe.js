/** A globe above the unit, connected by marks. `shown` says when each mark and the two lights are. */
function globe({ marks, orange, green = [], dims = [], ...timeline }) {
  // Both lights lie in the same place, so their spans decide which is seen. An empty list, as
  // `green` has by default, leaves a light hidden throughout; an empty `dims` leaves the globe as
  // it is.
  const light = (draw, shown) => ({ draw, box: [238, 501, 13, 13], style: { scale: 1.5 }, move: { shown } });
  // Marks stand 41 px apart: the third begins at 323 + 82 = 405. Without a `repeat` from the
  // caller it plays once.
  return {
    stage: 'landscape',
    easing: 'ease-in-out',
    ...timeline,
    parts: [
      {
        box: [514, 126, 252, 556.35],
        parts: [
          ...marks.map((shown, index) => ({
            draw: 'setup#connection',
            box: [122, 323 + 41 * index, 8, 23.33],
            style: { scale: 1.5 },
            move: { shown },
          })),
          { draw: 'setup#SHC-SideView', box: [0, 471, 252, 85.35], style: { scale: 1.5 } },
          {
            draw: 'setup#World',
            box: [1, 0, 248.78, 248.78],
            style: { scale: 1.5 },
            move: { opacity: dims },
          },
          light('setup#greenshc_ring_ORANGE', orange),
          light('setup#greenshc_ring_', green),
        ],
      },
    ],
  };
}

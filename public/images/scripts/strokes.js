/** Four short strokes that pop out around something new. */
const strokes = (left, top) => ({
  box: [left, top, 200.66, 71.84],
  parts: [
    { draw: 'setup#1ZWI1', box: [0, 22, 32.11, 44.67], at: 2500, fling: [-8, -12, 2567, 3400] },
    { draw: 'setup#2ZWI1', box: [64, 0, 15.98, 52.17], at: 2633, fling: [-3, -15, 2633, 3633] },
    { draw: 'setup#3ZWI1', box: [122, 5, 21.1, 54.96], at: 2767, fling: [3, -11, 2833, 3467] },
    { draw: 'setup#4ZWI1', box: [169, 22, 31.66, 49.84], at: 2900, fling: [6, -10, 2900, 4267] },
  ].map(({ draw, box, at, fling: [right, down, start, end] }) => ({
    draw,
    box,
    move: {
      opacity: [[at, at + 167, 0, 1]],
      translate: [[start, end, '0 0', `${right}px ${down}px`, 'spring']],
    },
  })),
});

/** Two clouds come together, and a link holds them. */
const registering = (...backdrop) => ({
  stage: 'portrait',
  length: 1633,
  still: 1633,
  easing: 'ease-in-out',
  parts: [
    ...backdrop,
    {
      box: [-512, -244, 2048, 995],
      style: { scale: 0.5 },
      parts: [
        {
          draw: 'setup#Asset 34cloud',
          box: [786, 398, 79, 60],
          style: { scale: 1.8, rotate: '12deg' },
          move: { left: [[433, 1300, 786, 837]] },
        },
        {
          draw: 'setup#Asset 33cloud',
          box: [1142.5, 409.5, 175, 55],
          move: { place: [[600, 1300, [1142.5, 409.5], [1081.5, 410.5]]] },
        },
        {
          draw: 'setup#chain',
          box: [994, 427, 44, 18],
          style: { scale: 1.6, rotate: '6deg' },
          move: {
            shown: [[1300]],
            scale: [
              [1300, 1500, '1.6', '2.69 2.49', 'ease-out'],
              [1500, 1633, '2.69 2.49', '1.6'],
            ],
          },
        },
      ],
    },
  ],
});

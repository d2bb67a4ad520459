/**
 * A square with a gap at its upper right corner, and a pencil in the gap. The view box is 20 by 20.
 */
export const squareWithPencilPath =
  'M9.6 3.4H5.4a3 3 0 0 0-3 3v8.2a3 3 0 0 0 3 3h8.2a3 3 0 0 0 3-3v-4.2a.8.8 0 0 0-1.6 0v4.2' +
  'a1.4 1.4 0 0 1-1.4 1.4H5.4a1.4 1.4 0 0 1-1.4-1.4V6.4A1.4 1.4 0 0 1 5.4 5h4.2a.8.8 0 0 0 0-1.6z' +
  'M14.9 2.7l-6.1 6.1a1.5 1.5 0 0 0-.4.75l-.4 2a.55.55 0 0 0 .65.65l2-.4a1.5 1.5 0 0 0 .75-.4' +
  'l6.1-6.1a1.84 1.84 0 0 0-2.6-2.6z';

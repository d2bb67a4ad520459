/** The position and the size of the last line of a text, relative to the text's view. */
export interface LastLineLayout {
  x: number;
  y: number;
  width: number;
  height: number;
}

export const isSameLayout = (a: LastLineLayout | undefined, b: LastLineLayout): boolean =>
  !!a && a.x === b.x && a.y === b.y && a.width === b.width && a.height === b.height;

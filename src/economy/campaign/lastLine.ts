/** The position and the size of the last line of a text, relative to the text's view. */
export interface LastLine {
  x: number;
  y: number;
  width: number;
  height: number;
}

export const isSameLine = (a: LastLine | undefined, b: LastLine): boolean =>
  !!a && a.x === b.x && a.y === b.y && a.width === b.width && a.height === b.height;

/** The position and the size of the last line of a text, relative to the text's view. */
export interface TitleEndPosition {
  x: number;
  y: number;
  width: number;
  height: number;
}

export const isSameLastLineLayout = (
  a: TitleEndPosition | undefined,
  b: TitleEndPosition,
): boolean => !!a && a.x === b.x && a.y === b.y && a.width === b.width && a.height === b.height;

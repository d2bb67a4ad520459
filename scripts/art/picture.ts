export interface Picture {
  /** Its place below `assets/`. */
  file: string;
  /** In points; the file has three pixels for each. */
  width: number;
  height: number;
  content: string;
  /**
   * Pixels a point, where the system asks for a file of each: "a.png" has one, "a@2x.png" two.
   */
  densities?: number[];
  /** A wide gradient needs more care, and a larger file. */
  isSmooth?: boolean;
}

export const picture = (
  file: string,
  [width, height]: [width: number, height: number],
  content: string,
): Picture => ({ file, width, height, content });

export const smooth = (it: Picture): Picture => ({ ...it, isSmooth: true });

/** The same picture for both schemes, each in its own colours. */
export const inBothSchemes = <Colors>(
  name: string,
  schemes: { light: Colors; dark: Colors },
  draw: (file: string, colors: Colors) => Picture,
): Picture[] => [draw(`${name}.png`, schemes.light), draw(`${name}-dark.png`, schemes.dark)];

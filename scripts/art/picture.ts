export interface Picture {
  /** Path relative to `assets/`. */
  file: string;
  /** Size in points. The file has three pixels per point. */
  width: number;
  height: number;
  content: string;
  /**
   * Pixel densities, if the system expects a file for each density: "a.png" has one pixel per
   * point, "a@2x.png" has two.
   */
  densities?: number[];
  /** Whether to dither wide gradients. This makes the file larger. */
  isSmooth?: boolean;
}

export const picture = (
  file: string,
  [width, height]: [width: number, height: number],
  content: string,
): Picture => ({ file, width, height, content });

export const withDithering = (it: Picture): Picture => ({ ...it, isSmooth: true });

/** Creates two versions of an image, for light mode and dark mode. */
export const inBothSchemes = <Colors>(
  name: string,
  schemes: { light: Colors; dark: Colors },
  draw: (file: string, colors: Colors) => Picture,
): Picture[] => [draw(`${name}.png`, schemes.light), draw(`${name}-dark.png`, schemes.dark)];

/**
 * Calls `draw` with the original image, because only Android needs a copy with a white background.
 */
export const withWhiteBackground = <Result>(
  uri: string,
  draw: (uri: string) => Promise<Result>,
): Promise<Result> => draw(uri);

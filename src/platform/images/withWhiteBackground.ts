/**
 * Calls `draw` with the original image. Only Android needs a copy with a white background: iPhones add
 * the background themselves when they write a JPEG.
 */
export const withWhiteBackground = <Result>(
  uri: string,
  draw: (uri: string) => Promise<Result>,
): Promise<Result> => draw(uri);

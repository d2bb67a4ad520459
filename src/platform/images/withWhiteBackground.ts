/**
 * Calls `draw` with the unchanged image. Only Android needs a white background, which
 * `withWhiteBackground.android.ts` adds.
 */
export const withWhiteBackground = <Result>(
  uri: string,
  draw: (uri: string) => Promise<Result>,
): Promise<Result> => draw(uri);

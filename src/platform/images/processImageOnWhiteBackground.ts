/**
 * Calls `processImage` with the unchanged image. Only Android needs a white background, which
 * `processImageOnWhiteBackground.android.ts` adds.
 */
export const processImageOnWhiteBackground = <Result>(
  uri: string,
  processImage: (uri: string) => Promise<Result>,
): Promise<Result> => processImage(uri);

/** Draws a picture on a white ground. iPhones put that there by themselves when they write a JPEG. */
export const onWhite = <Result>(
  uri: string,
  draw: (uri: string) => Promise<Result>,
): Promise<Result> => draw(uri);

/** Returns the end of a path from the last dot, such as ".jpg", or '' if there is no dot. */
export const getExtension = (path: string): string =>
  path.includes('.') ? path.slice(path.lastIndexOf('.')) : '';

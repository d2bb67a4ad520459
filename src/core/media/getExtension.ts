/** Returns the extension of a path, including the dot, or '' if the path has no extension. */
export const getExtension = (path: string): string =>
  path.includes('.') ? path.slice(path.lastIndexOf('.')) : '';

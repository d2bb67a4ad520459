/** Returns the extension of a path with its dot, or '' if it has none. */
export const getExtension = (path: string): string =>
  path.includes('.') ? path.slice(path.lastIndexOf('.')) : '';

/** The end of a path from its last "." on, or nothing when it has none. */
export const getExtension = (path: string): string =>
  path.includes('.') ? path.slice(path.lastIndexOf('.')) : '';

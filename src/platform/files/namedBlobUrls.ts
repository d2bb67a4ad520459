/*
 * Each `blob:` URL that the app creates for a file or an image ends with a name after "#", for
 * example "blob:https://example.com/1#cropped.jpg". Other code reads the extension from the URL.
 */

export const createNamedBlobUrl = (blob: Blob, name: string): string =>
  `${URL.createObjectURL(blob)}#${name}`;

/**
 * Frees the memory of a `blob:` URL. Removes the name after "#" first, because the browser knows the
 * URL only without the name.
 */
export const revokeNamedBlobUrl = (url: string): void =>
  URL.revokeObjectURL(url.replace(/#.*$/, ''));

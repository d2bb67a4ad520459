/** Holds all stored files, so that images can show them without waiting for the database. */
export class MemoryFiles {
  /**
   * The files by path. A `Blob` does not contain the data: the browser keeps the data on the disk
   * until it is read.
   */
  private readonly blobs = new Map<string, Blob>();
  /** The URLs that `getUrl` has created, by path. */
  private readonly urls = new Map<string, string>();

  get(path: string): Blob | undefined {
    return this.blobs.get(path);
  }

  set(path: string, blob: Blob): void {
    this.remove(path);
    this.blobs.set(path, blob);
  }

  remove(path: string): void {
    const url = this.urls.get(path);
    if (url) URL.revokeObjectURL(removeFragment(url));
    this.urls.delete(path);
    this.blobs.delete(path);
  }

  /** Returns a `blob:` URL for a file, or undefined if there is no such file. */
  getUrl(path: string): string | undefined {
    const blob = this.blobs.get(path);
    if (!blob) return undefined;
    const existingUrl = this.urls.get(path);
    if (existingUrl) return existingUrl;
    // Add the path after the "#", so that the file can be found by its URL, and other code can read
    // the extension.
    const url = `${URL.createObjectURL(blob)}#${path}`;
    this.urls.set(path, url);
    return url;
  }
}

/** Returns a URL without the part after the "#". `revokeObjectURL` needs the URL in this form. */
export const removeFragment = (url: string): string => url.split('#')[0]!;

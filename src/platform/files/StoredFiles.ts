import { openBlobStore, type BlobStore } from './blobStore';
import { createNamedBlobUrl, revokeNamedBlobUrl } from './namedBlobUrls';

/**
 * The app's files in the browser, by path. They are kept both in the browser's storage and in
 * memory, so that the app can show images without waiting for the storage.
 */
export class StoredFiles {
  /**
   * The files, by path. They need little memory, because the browser keeps the data of a `Blob` on
   * the disk until it is read.
   */
  private readonly blobs = new Map<string, Blob>();
  /** The URLs that `getUrl` has created, by path. */
  private readonly urls = new Map<string, string>();
  /** Resolves to the browser's file storage when all stored files have been loaded into `blobs`. */
  private readonly openingStore: Promise<BlobStore> = this.openStore();

  private async openStore(): Promise<BlobStore> {
    const store = await openBlobStore();
    const storedBlobs = await store.readAll();
    storedBlobs.forEach((blob, path) => this.blobs.set(path, blob));
    return store;
  }

  /**
   * Resolves when the stored files are loaded, so that `getUrl` finds them. Never rejects, so that
   * the app starts even if the storage cannot be read. In that case, `get`, `set` and `remove`
   * reject.
   */
  async waitUntilLoaded(): Promise<void> {
    await this.openingStore.catch(() => undefined);
  }

  async get(path: string): Promise<Blob | undefined> {
    const store = await this.openingStore;
    const knownBlob = this.blobs.get(path);
    if (knownBlob) return knownBlob;
    // Another tab may have added the file since this tab was opened.
    const blob = await store.read(path);
    if (blob) this.blobs.set(path, blob);
    return blob;
  }

  async set(path: string, blob: Blob): Promise<void> {
    const store = await this.openingStore;
    await store.write(path, blob);
    this.revokeUrl(path);
    this.blobs.set(path, blob);
  }

  async remove(path: string): Promise<void> {
    const store = await this.openingStore;
    await store.remove(path);
    this.revokeUrl(path);
    this.blobs.delete(path);
  }

  /**
   * Returns a `blob:` URL for a file. Returns undefined if there is no such file, or if another tab
   * has added the file and this tab has not read it with `get` yet.
   */
  getUrl(path: string): string | undefined {
    const blob = this.blobs.get(path);
    if (!blob) return undefined;
    const existingUrl = this.urls.get(path);
    if (existingUrl) return existingUrl;
    // The URL ends with this path, so `browserFileStore` can find the stored file by its URL.
    const url = createNamedBlobUrl(blob, path);
    this.urls.set(path, url);
    return url;
  }

  private revokeUrl(path: string): void {
    const url = this.urls.get(path);
    if (url) revokeNamedBlobUrl(url);
    this.urls.delete(path);
  }
}

import { openBlobStore } from './blobStore';

const mockStoredBlobs = new Map<string, Blob>();
let mockOpenConnection = {};
let mockIsDatabaseAvailable = true;
jest.mock('../durable-storage/indexedDb', () => ({
  openIndexedDb: async () => {
    if (!mockIsDatabaseAvailable) throw new DOMException('Connection lost', 'UnknownError');
    mockOpenConnection = { close: () => undefined };
    return mockOpenConnection;
  },
  runTransaction: async (
    connection: object,
    _options: object,
    startRequests: (files: object) => unknown[],
  ) => {
    if (connection !== mockOpenConnection) throw new DOMException('Closing', 'InvalidStateError');
    return startRequests({
      put: (blob: Blob, path: string) => mockStoredBlobs.set(path, blob),
      get: (path: string) => mockStoredBlobs.get(path),
    });
  },
}));

it('stores files after the browser has closed the connection of a page in the background', async () => {
  const store = await openBlobStore();
  mockOpenConnection = {}; // The connection of `store` is closed now.
  const photo = new Blob(['photo']);
  await store.write('photo.jpg', photo);
  expect(await store.read('photo.jpg')).toBe(photo);
});

it('keeps files if the browser cannot open its storage, and stores them when it can', async () => {
  const [oldPhoto, newPhoto, lastPhoto] = [new Blob(), new Blob(), new Blob()];
  mockStoredBlobs.set('old.jpg', oldPhoto);
  mockIsDatabaseAvailable = false;
  const store = await openBlobStore();
  await store.write('new.jpg', newPhoto);
  expect(await store.read('new.jpg')).toBe(newPhoto);

  mockIsDatabaseAvailable = true;
  await store.write('last.jpg', lastPhoto);
  expect(mockStoredBlobs.get('last.jpg')).toBe(lastPhoto);
  expect(await store.read('old.jpg')).toBe(oldPhoto);
});

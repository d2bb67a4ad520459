import { openBlobStore } from './blobStore';

const mockStoredBlobs = new Map<string, Blob>();
let mockOpenConnection = {};
jest.mock('../durable-storage/indexedDb', () => ({
  openIndexedDb: async () => {
    mockOpenConnection = {};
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

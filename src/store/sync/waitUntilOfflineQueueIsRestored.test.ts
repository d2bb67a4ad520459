import type { LocalMessage } from '@/model';
import { createFakeDisk } from '@/platform/durable-storage/testing';

let mockDisk: ReturnType<typeof createFakeDisk>;
const mockRead = (key: string) => JSON.parse(localStorage.getItem(key) ?? '[]') as unknown;
jest.mock('@/platform/durable-storage', () => ({
  createCrashSafeBackupStorage: (key: string) => mockDisk.createCrashSafeBackupStorage(key),
}));
jest.mock('@/core/profile', () => ({ getUserId: () => 'anna' }));
jest.mock('../db/connection', () => ({ isDatabaseInitialized: () => false }));
jest.mock('@/core/app', () => jest.requireActual('@/core/app/json'));
jest.mock('@/core/state', () => ({
  ...jest.requireActual('@/core/state/syncStorage'),
  readStoredJson: (key: string) => mockRead(key),
}));

type Queue = typeof import('./offlineQueue') & typeof import('./waitUntilOfflineQueueIsRestored');

/** Loads the modules again, like a restarted app. */
function restart(): Queue {
  jest.resetModules();
  return { ...require('./offlineQueue'), ...require('./waitUntilOfflineQueueIsRestored') } as Queue;
}
const write = ({ queueSendMessage }: Queue, id: string) =>
  queueSendMessage('chat', { id } as LocalMessage);
const idsIn = ({ OfflineQueue }: Queue) =>
  OfflineQueue.getQueue().map(({ payload }) => payload.messageId);
/** Waits for 5 ms, which is enough time for the app to write the copy of the queue. */
const waitForCopy = () => new Promise((resolve) => setTimeout(resolve, 5));

beforeEach(() => {
  localStorage.clear();
  mockDisk = createFakeDisk();
});

test('a crash neither loses new items, nor restores items that were done', async () => {
  let queue = restart();
  write(queue, 'sent');
  mockDisk.flush();
  queue.OfflineQueue.remove(queue.OfflineQueue.getQueue());
  write(queue, 'waiting');
  await waitForCopy();
  mockDisk.crash();

  queue = restart();
  expect(idsIn(queue)).toEqual(['sent']);
  write(queue, 'written at once');
  await queue.waitUntilOfflineQueueIsRestored();
  expect(idsIn(queue)).toEqual(['waiting', 'written at once']);

  // Simulate a second crash, after which the queue can only be restored from its copy on the disk.
  await waitForCopy();
  mockDisk.crash();
  queue = restart();
  await queue.waitUntilOfflineQueueIsRestored();
  expect(idsIn(queue)).toEqual(['waiting', 'written at once']);
});

test('an older copy does not replace the queue', async () => {
  let queue = restart();
  write(queue, 'sent');
  queue.OfflineQueue.remove(queue.OfflineQueue.getQueue());
  await waitForCopy();
  jest.spyOn(mockDisk.store, 'set').mockReturnValue(new Promise(() => undefined));
  write(queue, 'just written');

  queue = restart();
  await queue.waitUntilOfflineQueueIsRestored();
  expect(idsIn(queue)).toEqual(['just written']);
});

test('a restart keeps the items for which the key-value store was too full', async () => {
  let queue = restart();
  write(queue, 'small');
  const { setItem } = Storage.prototype;
  const fullStorage = jest.spyOn(Storage.prototype, 'setItem');
  fullStorage.mockImplementation(function (this: Storage, key, value) {
    if (value.includes('large')) throw new DOMException('Full', 'QuotaExceededError');
    setItem.call(this, key, value);
  });
  write(queue, 'large');
  await waitForCopy();
  fullStorage.mockRestore();

  queue = restart();
  await queue.waitUntilOfflineQueueIsRestored();
  expect(idsIn(queue)).toEqual(['small', 'large']);
});

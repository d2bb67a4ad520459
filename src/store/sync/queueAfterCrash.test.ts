/*
 * Checks that the offline queue recovers its latest state after a browser crash or a reload.
 * `start` loads the queue modules anew, so that what they read while loading comes from the
 * storage as it was left. `localStorage` and the fake disk outlive such a start within a test.
 */
import type { LocalMessage } from '@/model';
import { fakeDisk } from '@/platform/durable-storage/testing';

/**
 * Jest moves mock factories above the imports and lets them use outer variables if their names
 * begin with "mock".
 */
let mockDisk: ReturnType<typeof fakeDisk>;
const mockRead = (key: string) => JSON.parse(localStorage.getItem(key) ?? '[]') as unknown;
jest.mock('@/platform/durable-storage', () => ({
  keepThroughCrashes: (key: string) => mockDisk.keepThroughCrashes(key),
}));
jest.mock('@/core/profile', () => ({ getUserId: () => 'anna' }));
jest.mock('../db/connection', () => ({ isDatabaseInitialized: () => false }));
jest.mock('@/core/app', () => jest.requireActual('@/core/app/json'));
jest.mock('@/core/state', () => ({
  ...jest.requireActual('@/core/state/syncStorage'),
  readStoredJson: (key: string) => mockRead(key),
}));

type Queue = typeof import('./offlineQueue') & typeof import('./queueAfterCrash');

/** Loads the app anew, with what the browser has stored. */
function start(): Queue {
  jest.resetModules();
  return { ...require('./offlineQueue'), ...require('./queueAfterCrash') } as Queue;
}
const write = ({ queueSendMessage }: Queue, id: string) =>
  queueSendMessage('chat', { id } as LocalMessage);
const idsIn = ({ OfflineQueue }: Queue) =>
  OfflineQueue.getQueue().map(({ payload }) => payload.messageId);
/** Longer than the copy takes. */
const wait = () => new Promise((resolve) => setTimeout(resolve, 5));

beforeEach(() => {
  localStorage.clear();
  mockDisk = fakeDisk();
});

test('a crash neither loses what was queued since the last write, nor brings back what was done', async () => {
  let queue = start();
  write(queue, 'sent');
  // Up to here the stored queue survives the crash. The removal of "sent" and the addition of
  // "waiting" survive in the copy alone.
  mockDisk.flush();
  queue.OfflineQueue.remove(queue.OfflineQueue.getQueue());
  write(queue, 'waiting');
  await wait();
  mockDisk.crash();

  queue = start();
  expect(idsIn(queue)).toEqual(['sent']);
  // Queued before the restore has ended, so it must be appended to the restored items instead of
  // being overwritten.
  write(queue, 'written at once');
  await queue.restoreQueue();
  expect(idsIn(queue)).toEqual(['waiting', 'written at once']);

  // Nothing of that has reached the disk but the copy.
  await wait();
  mockDisk.crash();
  queue = start();
  await queue.restoreQueue();
  expect(idsIn(queue)).toEqual(['waiting', 'written at once']);
});

test('a copy that a reload has cut off does not replace the newer queue', async () => {
  let queue = start();
  write(queue, 'sent');
  queue.OfflineQueue.remove(queue.OfflineQueue.getQueue());
  await wait();
  // This write of the copy never ends, so the copy still holds the empty queue while
  // `localStorage` already has "just written". The older copy must not win.
  jest.spyOn(mockDisk.store, 'set').mockReturnValue(new Promise(() => undefined));
  write(queue, 'just written');

  queue = start();
  await queue.restoreQueue();
  expect(idsIn(queue)).toEqual(['just written']);
});

/*
 * Runs the offline queue together with the message database and the sync service against a fake
 * chat server, and checks what remains after failures, restarts and sign-outs. Most tests queue
 * uploads or deletions and then call `restart`, in which the sync service replays the queue. They
 * compare up to three places: the requests that reached the server, the messages in the database
 * and the items left in the queue. Storage is emptied and the server replaced before the user
 * signs in for each test.
 */
import { apiClient } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { getUserId } from '@/core/profile';
import { atomStore, groupsAtom, STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { ChatGroup } from '@/model';
import { storeSignedInUserAsDatabaseOwner } from '../db/testing';
import * as connection from '../db/connection';
import { resetDatabase_INTERNAL } from '../db/resetDatabase';
import { MessageRepository } from '../messages/MessageRepository';
import { deleteAllChatMessages } from './deleteAllChatMessages';
import { deleteMessages } from './deleteMessages';
import { OfflineQueue, queueDeleteMessage, queueSendMessage } from './offlineQueue';
import { replayOfflineQueue } from './replayOfflineQueue';
import { SyncServiceImpl } from './SyncService';
import { createUserTextMessage, FakeChatServer, signInTestUser } from './testing';
import { storeUnsentMessagesInDatabase } from './storeUnsentMessagesInDatabase';

jest.mock('@/platform/toast', () => ({}));
// The modules under test keep a reference to this one object, so each test copies the methods of
// its new server into it instead of replacing it.
jest.mock('@/core/api', () => ({ ...jest.requireActual('@/core/api'), apiClient: {} }));

let server: FakeChatServer;

beforeEach(async () => {
  localStorage.clear();
  server = new FakeChatServer();
  Object.assign(apiClient, server.client);
  await signInTestUser({ chatIds: ['chat', 'other'] });
});

/**
 * Simulates a restart of the app, which starts a sync, and then syncs `passes` more times. An
 * uploaded message stays in the offline queue until the next sync.
 */
async function restart(passes = 2): Promise<void> {
  const service = new SyncServiceImpl({ chatSyncInterval: 0 });
  service.start();
  for (let i = 0; i < passes; i += 1) {
    // Gives work that is still running from the previous step time to end before the next sync.
    await new Promise((resolve) => setTimeout(resolve, 30));
    await service.syncAllPending();
  }
  service.stop();
}

/**
 * The message is inserted first and the database is open, so the queue item is not marked as the
 * only copy. It then just asks for an upload, and a message that is deleted from the database
 * afterwards must not be sent.
 */
const addFailedMessage = async (id: string, chatId = 'chat') => {
  const message = createUserTextMessage(id, { syncStatus: 'failed' });
  await MessageRepository.insert(chatId, message);
  queueSendMessage(chatId, message);
};

it('queues each deletion once, and replaces an invalid queue', async () => {
  SyncStorage.setItem('offline_queue', 'no JSON');
  queueDeleteMessage('chat', 'm');
  queueDeleteMessage('chat', 'm');
  queueDeleteMessage('other', 'm');
  // Deletions are compared by chat and message id, so the same message id in another chat keeps
  // its own item.
  expect(OfflineQueue.getQueue()).toMatchObject([
    { id: expect.stringMatching(/^\d+_[0-9a-z]{1,9}$/), chatId: 'chat', retryCount: 0 },
    { chatId: 'other' },
  ]);
  await deleteAllChatMessages('chat');
  expect(OfflineQueue.getQueue()).toMatchObject([{ chatId: 'other' }]);
});

it('deletes a message from the device even if the key-value store is full', async () => {
  await MessageRepository.insert('chat', createUserTextMessage('unwanted'));
  // Replaces the method on the prototype, where `localStorage` inherits it from. Saving the queue
  // then fails, but the deletion must still reach the database.
  const full = jest.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('QuotaExceededError');
  });
  await deleteMessages('chat', ['unwanted']);
  full.mockRestore();
  expect(await MessageRepository.getById('unwanted')).toBeNull();
});

it('repeats failed uploads and deletions after a restart, then removes them', async () => {
  await addFailedMessage('late');
  await addFailedMessage('deleted since');
  await MessageRepository.delete('deleted since');
  server.messages.set('unwanted', {} as never);
  server.messages.set('in a group', {} as never);
  // The queued deletion has the group's `cid` as its chat id, and the request must name the group
  // by that `cid`.
  atomStore.set(groupsAtom, [{ id: 'g', cid: 'group-cid' } as ChatGroup]);
  queueDeleteMessage('chat', 'unwanted');
  queueDeleteMessage('group-cid', 'in a group');

  await restart();
  expect(server.arrivedIds).toEqual(['late']);
  expect(server.requests).toContainEqual(
    expect.objectContaining({
      method: 'DELETE',
      body: { cid: 'group-cid', clientMessageIds: ['in a group'] },
    }),
  );
  expect((await MessageRepository.getById('late'))?.syncStatus).toBe('synced');
  expect(OfflineQueue.getQueue()).toEqual([]);
});

it('retries all rejected messages after a restart, even if the database fails at first', async () => {
  expectLogs('[SyncService] syncAllPending');
  for (let i = 0; i < 60; i += 1) await addFailedMessage(`m${i}`);
  OfflineQueue.incrementRetryCount(OfflineQueue.getQueue());
  const update = jest.spyOn(MessageRepository, 'batchUpdateSyncStatus');
  // The first four status updates fail, and later calls reach the real method again. The eight
  // extra passes leave enough syncs after these failures to upload all 60 messages.
  for (let i = 0; i < 4; i += 1) update.mockRejectedValueOnce(new Error('disk is full'));
  await restart(8);
  expect(server.arrivedIds).toHaveLength(60);
});

/** Signs out in the same order as the app: first deletes the user's id, then the messages. */
async function signOut(options?: { keepsUnsent: boolean }): Promise<void> {
  storeSignedInUserAsDatabaseOwner();
  SyncStorage.removeItem(STORAGE_KEYS.USER_ID);
  await resetDatabase_INTERNAL(options);
}

it('keeps the items of another user until that user signs in again', async () => {
  await addFailedMessage('mine');
  // This message is in the database but not in the queue. Signing out must save it before the
  // database is reset, with its `createdAt` and `version` unchanged.
  await MessageRepository.insert(
    'chat',
    createUserTextMessage('waiting', { createdAt: 2, version: 3 }),
  );
  await addFailedMessage('deleted since');
  await MessageRepository.delete('deleted since');
  queueDeleteMessage('chat', 'unwanted');

  await signOut();
  await signInTestUser({ userId: 'somebody else' });
  await restart();
  // Replaying selects items by user id, so the first user's items stay in the queue without
  // causing requests.
  expect(server.requests).toEqual([]);

  await signOut();
  await signInTestUser();
  await restart();
  expect(server.arrivedIds.sort()).toEqual(['mine', 'waiting']);
  expect(await MessageRepository.getAllMessages('chat')).toMatchObject([
    { content: 'words of mine' },
    { createdAt: 2, version: 3 },
  ]);
  expect(OfflineQueue.getQueue()).toEqual([]);
});

it('deletes all items of a deleted account', async () => {
  await addFailedMessage('mine');
  await signOut({ keepsUnsent: false });
  // Signs in with the same default user id, so any item left in the queue would be replayed.
  await signInTestUser();
  await restart();
  expect([server.requests, OfflineQueue.getQueue()]).toEqual([[], []]);
  expect(await MessageRepository.getAllChatIds()).toEqual([]);
});

it('keeps messages that were written before the database was ready', async () => {
  await connection.closeDatabase();
  // While the database is closed, the queue item is marked as the only copy. The message must
  // therefore be inserted into the database before its upload can set the status to "synced".
  queueSendMessage('chat', createUserTextMessage('early'));
  await signInTestUser();
  await restart();
  expect(server.arrivedIds).toEqual(['early']);
  expect((await MessageRepository.getById('early'))?.syncStatus).toBe('synced');
});

it('stores the queued text as it is when the database becomes ready', async () => {
  const enqueue = (syncStatus: 'local' | 'pending') =>
    OfflineQueue.enqueue({
      type: 'send',
      chatId: 'chat',
      payload: { messageId: 'early', message: createUserTextMessage('early', { syncStatus }) },
      isOnlyCopy: true,
    });
  enqueue('local');
  // Keeps the real function, because the spy replaces the property on the module.
  const { getDatabase } = connection;
  jest.spyOn(connection, 'getDatabase').mockImplementationOnce(() => {
    // Simulate moderation approving the text while the database is opening. The status of the
    // queued text then changes from "local" to "pending", which means that the text can be
    // uploaded.
    OfflineQueue.saveQueue([]);
    enqueue('pending');
    return getDatabase();
  });
  // The queue must be read after the database has opened. An earlier reading would store the
  // status "local", and `canSyncMessage` refuses such messages.
  await storeUnsentMessagesInDatabase();
  expect((await MessageRepository.getById('early'))?.syncStatus).toBe('pending');
});

it('keeps a message that the server has rejected five times if the database lacks it', async () => {
  queueSendMessage('chat', createUserTextMessage('lost'));
  for (let i = 0; i < 5; i += 1) OfflineQueue.incrementRetryCount(OfflineQueue.getQueue());
  // The database never received this message, so removing the item after five rejections would
  // lose the text.
  OfflineQueue.markOnlyCopies(getUserId()!);
  await replayOfflineQueue({ includesRejected: true }, getSessionSignal());
  expect(OfflineQueue.getQueue()).toMatchObject([{ payload: { messageId: 'lost' } }]);
});

it('gives up a deletion after five refusals, but not while the server is unreachable', async () => {
  expectLogs('Failed to delete messages of chat chat');
  queueDeleteMessage('chat', 'm');
  server.getFault = () => 'down';
  // An unreachable server has not rejected anything, so even eight restarts leave the count at 0.
  for (let i = 0; i < 8; i += 1) await restart(1);
  expect(OfflineQueue.getQueue()).toMatchObject([{ retryCount: 0 }]);

  server.getFault = () => 404;
  // Each restart adds one refusal, so the count goes from 0 to 5 and the item is still there.
  for (let i = 0; i < 5; i += 1) await restart(1);
  expect(OfflineQueue.getQueue()).toMatchObject([{ retryCount: 5 }]);
  const requestCount = server.requests.length;
  // The next restart finds the count at 5 and drops the item without another request.
  await restart(1);
  expect(OfflineQueue.getQueue()).toEqual([]);
  expect(server.requests).toHaveLength(requestCount);
});

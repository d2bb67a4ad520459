import { apiClient } from '@/core/api';
import { parseMessageContent, type LocalMessage } from '@/model';
import { getDatabase, markDatabaseInitialized } from '../db/connection';
import * as connection from '../db/connection';
import { buildMessageFieldChange, type MessageChange } from '../messages/messageChange';
import { MessageRepository } from '../messages/MessageRepository';
import { storeServerMessagePage } from './history/storeServerMessagePage';
import { OfflineQueue } from './offlineQueue';
import type { FetchedBackendMessage } from './serverTypes';
import { createUserTextMessage, FakeChatServer, signInTestUser } from './testing';
import { storeUnsentMessagesInDatabase } from './storeUnsentMessagesInDatabase';
import { writeMessagesToDatabase } from './writeMessagesToDatabase';

jest.mock('@/platform/toast', () => ({}));
jest.mock('@/core/api', () => ({ ...jest.requireActual('@/core/api'), apiClient: {} }));

beforeEach(async () => {
  localStorage.clear();
  Object.assign(apiClient, new FakeChatServer().client);
  await signInTestUser();
});
afterEach(() => jest.restoreAllMocks());

const createImage = (fields: object, changes?: Partial<LocalMessage>) =>
  createUserTextMessage('m', {
    content: JSON.stringify({ type: 'user_image', ...fields }),
    ...changes,
  });

const change = (messageChange: MessageChange, shown?: LocalMessage) =>
  writeMessagesToDatabase('chat', { changed: [{ messageId: 'm', change: messageChange, shown }] });

const read = async () => {
  const message = await MessageRepository.getById('m');
  return message && { ...message, action: parseMessageContent(message.content) };
};

/**
 * Runs `work` before the database is ready, as at the start of the app. Then makes the database
 * ready.
 */
async function beforeDatabaseIsReady(work: () => unknown): Promise<void> {
  const isInService = jest.spyOn(connection, 'isDatabaseInitialized').mockReturnValue(false);
  await work();
  await storeUnsentMessagesInDatabase();
  isInService.mockRestore();
  markDatabaseInitialized();
}

/**
 * Runs the work as if the app crashed right after the transaction, before it could remove the items
 * from the queue.
 */
async function crashAfterTransaction(work: () => unknown): Promise<void> {
  const remove = jest.spyOn(OfflineQueue, 'remove').mockImplementation();
  await work();
  remove.mockRestore();
}

const description = buildMessageFieldChange(['user_image'], {
  status: 'completed',
  completion: 'a cat',
});

describe('changes a message', () => {
  const photo = createImage({ qiniuUrl: 'a.jpg', status: 'recognizing' }, { syncStatus: 'synced' });
  const add = () => writeMessagesToDatabase('chat', { added: [photo] });
  it.each<[string, () => Promise<unknown>]>([
    ['that is in the database', async () => (await add(), change(description))],
    [
      'that is in the database, which is not ready yet',
      async () => {
        await add();
        await beforeDatabaseIsReady(() => change(description));
      },
    ],
    ['that is only in the queue', () => beforeDatabaseIsReady(() => [add(), change(description)])],
    [
      'that is just being stored',
      async () => {
        const storing = add();
        await Promise.all([storing, change(description)]);
      },
    ],
    [
      'right before a crash',
      async () => {
        await add();
        await crashAfterTransaction(() => change(description));
        await storeUnsentMessagesInDatabase();
      },
    ],
    ['that was fetched from the server, but not stored', () => change(description, photo)],
  ])('%s', async (_, work) => {
    await work();
    expect(await read()).toMatchObject({
      action: { qiniuUrl: 'a.jpg', status: 'completed', completion: 'a cat' },
      syncStatus: 'pending',
      version: 2,
    });
    expect(OfflineQueue.getQueue()).toEqual([]);
  });
});

it('keeps the last of several edits, even if the app is closed before they are stored', async () => {
  await writeMessagesToDatabase('chat', {
    added: [createUserTextMessage('m', { syncStatus: 'synced' })],
  });
  const transaction = jest.spyOn(MessageRepository, 'inTransaction');
  transaction.mockReturnValue(new Promise(() => undefined));
  void change({ content: 'first' });
  void change({ content: 'last' });
  transaction.mockRestore();
  await storeUnsentMessagesInDatabase();
  expect(await read()).toMatchObject({ content: 'last', syncStatus: 'pending' });
  expect(OfflineQueue.getQueue()).toEqual([]);
});

it('does not restore deleted or recalled messages', async () => {
  const recall = { type: 'recalled_message', originalType: 'user_image' };
  await writeMessagesToDatabase('chat', { added: [createImage({}, { syncStatus: 'synced' })] });
  await change({ content: JSON.stringify(recall), isOnlyHere: true });
  await change(description);
  expect(await read()).toMatchObject({ action: recall, syncStatus: 'synced' });

  // Delete the message while the database is not ready. Neither a later edit nor a later insert may
  // restore it.
  await beforeDatabaseIsReady(async () => {
    await writeMessagesToDatabase('chat', { deletedIds: ['m'] });
    await change(description);
  });
  await writeMessagesToDatabase('chat', { added: [createImage({})] });
  expect(await read()).toBeNull();
  expect(OfflineQueue.getQueue()).toEqual([]);
});

it('hides deleted messages in server pages before the database is ready', async () => {
  const message: FetchedBackendMessage = {
    clientMessageId: 'm',
    clientMessageTs: 1,
    messageId: 'server-m',
    senderId: 'user',
    senderType: 'USER',
    content: { type: 'text', content: 'unwanted' },
  };
  await beforeDatabaseIsReady(async () => {
    await writeMessagesToDatabase('chat', { deletedIds: ['m'] });
    const page = { messages: [message], changedIds: new Set(['m']) };
    const { messages } = await storeServerMessagePage({ chatId: 'chat', cid: 'cid-chat' }, page);
    expect(messages).toEqual([]);
  });
});

it.each<[string, LocalMessage, MessageChange, string]>([
  [
    'of a text before its content check',
    createUserTextMessage('m', { syncStatus: 'local' }),
    { content: 'x' },
    'local',
  ],
  [
    'of an image before the upload of its file',
    createImage({}, { syncStatus: 'local' }),
    description,
    'local',
  ],
  [
    'of an image after the upload of its file',
    createImage({}, { syncStatus: 'local' }),
    buildMessageFieldChange(['user_image'], { qiniuUrl: 'a.jpg' }),
    'pending',
  ],
  [
    'that the server already has',
    createUserTextMessage('m', { syncStatus: 'synced' }),
    { content: 'x', isOnlyHere: true },
    'synced',
  ],
])('sets the right status after a change %s', async (_, message, messageChange, status) => {
  await writeMessagesToDatabase('chat', { added: [message] });
  const changedMessages = [expect.objectContaining({ syncStatus: status })];
  expect(await change(messageChange)).toEqual({ kind: 'stored', changedMessages });
  expect((await read())?.syncStatus).toBe(status);
});

it('removes undefined fields', async () => {
  await writeMessagesToDatabase('chat', {
    added: [createImage({ errorMsg: 'x', imageId: 'job' })],
  });
  await change(buildMessageFieldChange(['user_image'], { errorMsg: undefined }));
  expect((await read())?.action).toEqual({ type: 'user_image', imageId: 'job' });
});

it('stores a new message and a change together, or neither', async () => {
  expectLogs('Failed to write 2 messages after 3 attempts');
  await writeMessagesToDatabase('chat', { added: [createUserTextMessage('m')] });
  const transaction = jest
    .spyOn(await getDatabase(), 'transaction')
    .mockRejectedValue(new Error('full'));
  const reply = createUserTextMessage('reply', { createdAt: 2 });
  const changed = { messageId: 'm', change: { content: 'accepted' } };
  await expect(
    writeMessagesToDatabase('chat', { added: [reply], changed: [changed] }),
  ).rejects.toThrow();
  transaction.mockRestore();
  expect((await read())?.content).toBe('words of m');
  await storeUnsentMessagesInDatabase();
  expect((await read())?.content).toBe('accepted');
  expect(await MessageRepository.getById('reply')).not.toBeNull();
});

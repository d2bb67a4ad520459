import { apiClient } from '@/core/api';
import { readContent, type LocalMessage } from '@/model';
import { getDatabase, markDatabaseInitialized } from '../db/connection';
import * as connection from '../db/connection';
import { changeFields, type MessageChange } from '../messages/messageChange';
import { MessageRepository } from '../messages/MessageRepository';
import { OfflineQueue } from './offlineQueue';
import { FakeServer, startAccount, userText } from './testing';
import { restoreUnsentMessages } from './unsentMessages';
import { writeMessages } from './writeMessages';

jest.mock('@/platform/toast', () => ({}));
jest.mock('@/core/api', () => ({ ...jest.requireActual('@/core/api'), apiClient: {} }));
jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
}));

beforeEach(async () => {
  localStorage.clear();
  Object.assign(apiClient, new FakeServer().client);
  await startAccount();
});
afterEach(() => jest.restoreAllMocks());

const picture = (fields: object, changes?: Partial<LocalMessage>) =>
  userText('m', { content: JSON.stringify({ type: 'user_image', ...fields }), ...changes });

const change = (given: MessageChange, shown?: LocalMessage) =>
  writeMessages('chat', { changed: [{ messageId: 'm', change: given, shown }] });

const read = async () => {
  const message = await MessageRepository.getById('m');
  return message && { ...message, action: readContent(message.content) };
};

/** The app as it is right after a reload, and then the rest of its start. */
async function whileLate(work: () => unknown): Promise<void> {
  const isInService = jest.spyOn(connection, 'isDatabaseInitialized').mockReturnValue(false);
  await work();
  await restoreUnsentMessages();
  isInService.mockRestore();
  markDatabaseInitialized();
}

/** The transaction is written, and what would come after it is not. */
async function dieAfterCommit(work: () => unknown): Promise<void> {
  const remove = jest.spyOn(OfflineQueue, 'remove').mockImplementation();
  await work();
  remove.mockRestore();
}

const description = changeFields(['user_image'], { status: 'completed', completion: 'a cat' });

describe('changes a message wherever it is', () => {
  const photo = picture({ qiniuUrl: 'a.jpg', status: 'recognizing' }, { syncStatus: 'synced' });
  const add = () => writeMessages('chat', { added: [photo] });
  it.each<[string, () => Promise<unknown>]>([
    ['in the database', async () => (await add(), change(description))],
    [
      'stored, with a database that is late',
      async () => {
        await add();
        await whileLate(() => change(description));
      },
    ],
    ['only in the queue', () => whileLate(() => [add(), change(description)])],
    [
      'on its way from the queue into the database',
      async () => {
        const storing = add();
        await Promise.all([storing, change(description)]);
      },
    ],
    [
      'changed just before a crash',
      async () => {
        await add();
        await dieAfterCommit(() => change(description));
        await restoreUnsentMessages();
      },
    ],
    ['shown as the server has it, and nowhere else', () => change(description, photo)],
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

it('keeps the newest of several edits, also when the app ends in the middle', async () => {
  await writeMessages('chat', { added: [userText('m', { syncStatus: 'synced' })] });
  const transaction = jest.spyOn(MessageRepository, 'inTransaction');
  transaction.mockReturnValue(new Promise(() => undefined));
  void change({ content: 'first' });
  void change({ content: 'last' });
  transaction.mockRestore();
  await restoreUnsentMessages();
  expect(await read()).toMatchObject({ content: 'last', syncStatus: 'pending' });
  expect(OfflineQueue.getQueue()).toEqual([]);
});

it('brings nothing back that was deleted or taken back', async () => {
  const recall = { type: 'recalled_message', originalType: 'user_image' };
  await writeMessages('chat', { added: [picture({}, { syncStatus: 'synced' })] });
  await change({ content: JSON.stringify(recall), isOnlyHere: true });
  await change(description);
  expect(await read()).toMatchObject({ action: recall, syncStatus: 'synced' });

  // The database is late, and has an older copy.
  await whileLate(async () => {
    await writeMessages('chat', { deletedIds: ['m'] });
    await change(description);
  });
  await writeMessages('chat', { added: [picture({})] });
  expect(await read()).toBeNull();
  expect(OfflineQueue.getQueue()).toEqual([]);
});

it.each<[string, LocalMessage, MessageChange, string]>([
  ['words before their check', userText('m', { syncStatus: 'local' }), { content: 'x' }, 'local'],
  ['a picture before its file', picture({}, { syncStatus: 'local' }), description, 'local'],
  [
    'a picture with its file',
    picture({}, { syncStatus: 'local' }),
    changeFields(['user_image'], { qiniuUrl: 'a.jpg' }),
    'pending',
  ],
  [
    'what the server knows',
    userText('m', { syncStatus: 'synced' }),
    { content: 'x', isOnlyHere: true },
    'synced',
  ],
])('of %s no change travels too early', async (_, message, given, status) => {
  await writeMessages('chat', { added: [message] });
  const [changed] = await change(given);
  expect(changed?.syncStatus).toBe(status);
  expect((await read())?.syncStatus).toBe(status);
});

it('empties fields', async () => {
  await writeMessages('chat', { added: [picture({ errorMsg: 'x', imageId: 'job' })] });
  await change(changeFields(['user_image'], { errorMsg: undefined }));
  expect((await read())?.action).toEqual({ type: 'user_image', imageId: 'job' });
});

it('writes an answer and what it brings about together, or neither', async () => {
  await writeMessages('chat', { added: [userText('m')] });
  const update = jest
    .spyOn(await getDatabase(), 'transaction')
    .mockRejectedValue(new Error('full'));
  const answer = userText('answer', { createdAt: 2 });
  const outcome = { messageId: 'm', change: { content: 'accepted' } };
  await expect(writeMessages('chat', { added: [answer], changed: [outcome] })).rejects.toThrow();
  update.mockRestore();
  expect((await read())?.content).toBe('words of m');
  await restoreUnsentMessages();
  expect((await read())?.content).toBe('accepted');
  expect(await MessageRepository.getById('answer')).not.toBeNull();
});

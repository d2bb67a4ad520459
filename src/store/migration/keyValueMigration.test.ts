import { abortAllRunningTasksOfSession } from '@/core/events';
import { setContacts, SyncStorage } from '@/core/state';
import { parseMessageContent } from '@/model';
import { testDatabaseSettings } from '@/platform/database/testing';
import { createId } from '@/platform/ids';
import { createTestDatabase } from '../db/testing';
import { MessageRepository } from '../messages/MessageRepository';
import { createContact, signInTestUser } from '../sync/testing';
import { migrateFromKVStore, readMessagesNotYetCopiedToDatabase } from './keyValueMigration';
import {
  getMigrationProgress,
  isChatMigrated,
  isMigrated,
  resetMigrationFlag,
} from './legacyCopyState';

jest.mock('@/platform/toast', () => ({}));

beforeEach(async () => {
  localStorage.clear();
  resetMigrationFlag();
  await signInTestUser({ chatIds: ['a', 'b'] });
});

afterEach(() => {
  testDatabaseSettings.beforeStatement = null;
});

const writeLegacyChat = (chatId: string, messages: unknown[]) =>
  SyncStorage.setItem(`chat:${chatId}`, JSON.stringify(messages));

const createLegacyTexts = (count: number) =>
  Array.from({ length: count }, (_, i) => ({ role: 'user', content: `${i}`, createdAt: i + 1 }));

const contentsOf = async (chatId: string) =>
  (await MessageRepository.getAllMessages(chatId)).map(({ content }) => content);

it('copies all messages in their order, without changing the legacy chats', async () => {
  const old = [
    { id: 'known', role: 'user', content: 'uploaded', createdAt: 5, syncStatus: 'synced' },
    { id: '2', role: 'assistant', content: 'bare words', createdAt: 5 },
    { id: '3', role: 'user', content: '{"type":"user_image"}', createdAt: 3, syncStatus: 'local' },
    { id: '4', role: 'user', content: 'last', createdAt: 10 },
  ];
  writeLegacyChat('a', old);
  await migrateFromKVStore();
  const copied = await MessageRepository.getAllMessages('a');
  expect(copied.map(({ content }) => content)).toEqual(old.map(({ content }) => content));
  expect(copied.map(({ createdAt }) => createdAt)).toEqual([5, 6, 7, 10]);
  expect(copied.map(({ syncStatus }) => syncStatus)).toEqual([
    'synced',
    'pending',
    'local',
    'pending',
  ]);
  // The server already has this message under its id, so the id must not change.
  expect(copied[0]?.id).toBe('known');
  expect(copied[1]?.id).toHaveLength(36);
  expect(JSON.parse(SyncStorage.getItem('chat:a')!)).toEqual(old);
  expect(isMigrated()).toBe(true);
});

it('continues after a failure without copying a chat twice', async () => {
  expectLogs('[Migration] Migration failed');
  writeLegacyChat('a', createLegacyTexts(200));
  writeLegacyChat('b', createLegacyTexts(200));
  let inserts = 0;
  testDatabaseSettings.beforeStatement = (statement) => {
    // Make the database fail in the middle of the second chat.
    if (statement.includes('INTO messages') && ++inserts === 5) throw new Error('disk I/O error');
  };
  await expect(migrateFromKVStore()).rejects.toThrow('disk I/O error');
  expect(getMigrationProgress()).toMatchObject({ status: 'failed', completedChats: 1 });
  expect([isChatMigrated('a'), isChatMigrated('b')]).toEqual([true, false]);
  expect(readMessagesNotYetCopiedToDatabase()).toHaveLength(200);
  expect(await contentsOf('b')).toEqual([]);

  const written = { id: 'new', role: 'user', content: 'written since', createdAt: 999 } as const;
  await MessageRepository.insert('b', written);
  await MessageRepository.updateSyncMeta('b', { newestMessageId: 'new', serverCursor: 'cursor' });
  testDatabaseSettings.beforeStatement = null;
  await migrateFromKVStore();
  expect(await contentsOf('a')).toHaveLength(200);
  expect(await contentsOf('b')).toHaveLength(201);
  expect(await MessageRepository.getSyncMeta('b')).toMatchObject({
    newestMessageId: 'new',
    serverCursor: 'cursor',
    oldestMessageId: expect.any(String),
  });
});

it.each([
  ['the user signs out', [abortAllRunningTasksOfSession, resetMigrationFlag]],
  ['the database is replaced', [resetMigrationFlag]],
])('counts no chat as copied if %s while it is copied', async (_, steps) => {
  writeLegacyChat('a', createLegacyTexts(1));
  const copying = migrateFromKVStore();
  steps.forEach((run) => run());
  await copying;
  expect([isMigrated(), isChatMigrated('a')]).toEqual([false, false]);
  expect(await contentsOf('a')).toEqual([]);
});

it('gives each message a unique id, and the same id if it is copied again', async () => {
  const [shared, other] = [createId(), createId()];
  const texts = [shared, shared, other, '1', undefined].map((id, i) => ({ id, content: `${i}` }));
  writeLegacyChat('a', texts);
  writeLegacyChat('b', texts.slice(0, 1));
  const copy = async () => {
    await migrateFromKVStore();
    const [a, b] = await Promise.all(['a', 'b'].map(MessageRepository.getAllMessages));
    expect([a?.length, b?.length]).toEqual([5, 1]);
    return [...a!, ...b!].map(({ id }) => id);
  };
  const ids = await copy();
  expect([ids[0], ids[2]]).toEqual([shared, other]);
  ids.forEach((id) =>
    expect(id).toMatch(/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-/),
  );

  resetMigrationFlag();
  await createTestDatabase();
  expect(await copy()).toEqual(ids);
});

it('keeps the quotes of messages whose ids change', async () => {
  const shared = createId();
  const quote = (id: string) =>
    JSON.stringify({ type: 'text', content: `quotes ${id}`, quotedMessage: { id } });
  writeLegacyChat('a', [{ id: shared, content: 'a' }]);
  writeLegacyChat('b', [
    { id: shared, content: 'b' },
    { id: 'invalid', content: quote(shared) },
    { id: createId(), content: quote('invalid') },
  ]);
  await migrateFromKVStore();
  const copied = await MessageRepository.getAllMessages('b');
  const quotedIds = copied.map(({ content }) => parseMessageContent(content).quotedMessage?.id);
  expect(quotedIds).toEqual([undefined, copied[0]?.id, copied[1]?.id]);
});

it('copies the other chats if one is invalid', async () => {
  expectLogs('[Migration] readLegacyChat');
  SyncStorage.setItem('chat:a', '[{"content":"cut off');
  writeLegacyChat('b', createLegacyTexts(1));
  await migrateFromKVStore();
  expect(await contentsOf('b')).toEqual(['0']);
});

it('repairs invalid fields of messages', async () => {
  writeLegacyChat('a', [
    { content: 'before', createdAt: 5 },
    { content: 'dated', createdAt: '2025-03-01T12:00:00.000Z' },
    { content: 'no time', createdAt: { seconds: 1 }, syncedAt: {}, serverMessageId: { id: 1 } },
    { content: { type: 'text', content: 'an object' }, id: 7, role: 'bot', syncStatus: 3 },
    'no message',
    { content: 'after', version: '2' },
  ]);
  writeLegacyChat('b', createLegacyTexts(1));
  await migrateFromKVStore();
  const dated = Date.parse('2025-03-01T12:00:00.000Z');
  expect(
    (await MessageRepository.getAllMessages('a')).map((copied) => [
      copied.content,
      copied.createdAt,
    ]),
  ).toEqual([
    ['before', 5],
    ['dated', dated],
    ['no time', dated + 1],
    ['{"type":"text","content":"an object"}', dated + 2],
    ['after', dated + 3],
  ]);
  expect(await contentsOf('b')).toEqual(['0']);
});

it('copies nothing without contacts', async () => {
  setContacts(() => []);
  const onProgress = jest.fn();
  await migrateFromKVStore(onProgress);
  setContacts(() => [createContact('a')]);
  writeLegacyChat('a', createLegacyTexts(1));
  await migrateFromKVStore(onProgress);
  expect(onProgress).not.toHaveBeenCalled();
  await migrateFromKVStore(onProgress, false);
  expect(onProgress).toHaveBeenLastCalledWith(
    expect.objectContaining({ status: 'completed', completedChats: 1, currentChat: null }),
  );
});

import { abortAllRunningTasksOfSession } from '@/core/events';
import { OFFICIAL_ASSISTANT_ID, type LocalMessage } from '@/model';
import { testDatabaseSettings } from '@/platform/database/testing';
import { createTestDatabase } from '../db/testing';
import { MessageRepository } from './MessageRepository';

const CHAT = 'chat';
const message = (
  id: string,
  createdAt: number,
  more: Partial<LocalMessage> = {},
): LocalMessage => ({
  id,
  role: 'user',
  content: id,
  createdAt,
  ...more,
});
const ids = (messages: LocalMessage[]): string[] => messages.map(({ id }) => id);

beforeEach(createTestDatabase);
afterEach(() => {
  testDatabaseSettings.beforeStatement = null;
});

describe('inserting messages', () => {
  it('replaces all fields of a message with the same id, including its chat', async () => {
    await MessageRepository.insert('other', message('a', 1, { serverMessageId: 's', error: true }));
    await MessageRepository.insert(CHAT, message('a', 2, { role: 'assistant', content: 'new' }));
    expect(await MessageRepository.getAllMessages('other')).toEqual([]);
    expect(await MessageRepository.getAllMessages(CHAT)).toEqual([
      {
        id: 'a',
        role: 'assistant',
        content: 'new',
        createdAt: 2,
        blockedWhenSent: false,
        showVoiceGuide: false,
        version: 1,
        syncStatus: 'pending',
        error: false,
      },
    ]);
  });

  it('does not revert an edit that is not uploaded yet, if the server copy is older', async () => {
    const sent = message('a', 1, { syncStatus: 'synced', serverMessageId: 's' });
    await MessageRepository.insert(CHAT, sent);
    await MessageRepository.updateContent('a', 'edited');
    await MessageRepository.insert(CHAT, sent);
    expect(await MessageRepository.getById('a')).toMatchObject({ content: 'edited', version: 2 });
    await MessageRepository.updateSyncStatus('a', 'synced');
    await MessageRepository.insert(CHAT, sent);
    expect(await MessageRepository.getById('a')).toMatchObject({ content: 'a', version: 1 });
  });

  it('marks messages of the official assistant as synced', async () => {
    await MessageRepository.insert(OFFICIAL_ASSISTANT_ID, message('a', 1));
    const stored = await MessageRepository.getById('a');
    expect(stored).toMatchObject({ syncStatus: 'synced', syncedAt: expect.any(Number) });
  });

  it('keeps the last of two messages with the same id, even in a large batch', async () => {
    const many = Array.from({ length: 200 }, (_, i) => message(`m${i}`, i));
    await MessageRepository.insertBatch(CHAT, [...many, message('m0', 500, { content: 'last' })]);
    expect(await MessageRepository.getCount(CHAT)).toBe(200);
    expect(await MessageRepository.getLatest(CHAT)).toMatchObject({ id: 'm0', content: 'last' });
  });
});

describe('inserting messages while the database is busy', () => {
  const many = Array.from({ length: 200 }, (_, i) => message(`m${i}`, i));

  /** Simulates a locked database: the first `times` attempts to insert the messages fail. */
  const failInserts = (times: number) => {
    let remainingFailures = times;
    testDatabaseSettings.beforeStatement = (sql, params) => {
      const isLast = sql.startsWith('INSERT') && params.includes('m199');
      if (isLast && remainingFailures-- > 0) throw new Error('database is locked');
    };
  };

  it('stores the batch in the third attempt', async () => {
    failInserts(2);
    const start = Date.now();
    await MessageRepository.insertBatch(CHAT, many);
    expect(Date.now() - start).toBeGreaterThanOrEqual(295);
    expect(await MessageRepository.getCount(CHAT)).toBe(200);
  });

  it('stores no part of the batch after three failed attempts', async () => {
    expectLogs('Failed to write batch of 200 messages after 3 attempts');
    failInserts(3);
    await expect(MessageRepository.insertBatch(CHAT, many)).rejects.toThrow('database is locked');
    expect(await MessageRepository.getCount(CHAT)).toBe(0);
  });

  it('does not try again once the session has ended', async () => {
    failInserts(1);
    const storing = MessageRepository.insertBatch(CHAT, many);
    abortAllRunningTasksOfSession();
    await expect(storing).rejects.toThrow('database is locked');
  });
});

describe('updating messages', () => {
  it('increments the version for an edit, and marks it as pending unless the status is kept', async () => {
    await MessageRepository.insertBatch(CHAT, [
      message('a', 1, { syncStatus: 'synced' }),
      message('b', 2, { syncStatus: 'synced' }),
    ]);
    await MessageRepository.updateContent('a', 'edited');
    await MessageRepository.updateContent('b', 'edited', true);
    expect(await MessageRepository.getAllMessages(CHAT)).toMatchObject([
      { content: 'edited', version: 2, syncStatus: 'pending' },
      { content: 'edited', version: 2, syncStatus: 'synced' },
    ]);
  });

  it('changes only the given fields, and clears those that are null', async () => {
    await MessageRepository.insert(CHAT, message('a', 1, { syncedAt: 5, serverMessageId: 's' }));
    await MessageRepository.updateSyncStatus('a', 'failed');
    expect(await MessageRepository.getById('a')).toMatchObject({
      syncStatus: 'failed',
      syncedAt: 5,
      serverMessageId: 's',
    });
    await MessageRepository.update('a', { syncedAt: null, error: true });
    await MessageRepository.update('a', {});
    expect(await MessageRepository.getById('a')).toMatchObject({
      syncedAt: undefined,
      serverMessageId: 's',
      error: true,
    });
  });

  it('deletes the messages after a given one, and returns them', async () => {
    await MessageRepository.insertBatch(CHAT, [
      message('a', 1),
      message('c', 2),
      message('b', 2),
      message('d', 3),
    ]);
    expect(await MessageRepository.deleteAfter('other', 'a')).toEqual([]);
    expect(ids(await MessageRepository.deleteAfter(CHAT, 'b')).sort()).toEqual(['c', 'd']);
    expect(ids(await MessageRepository.getAllMessages(CHAT))).toEqual(['a', 'b']);
    expect(await MessageRepository.deleteAfter(CHAT, 'b')).toEqual([]);
  });
});

describe('deleting messages', () => {
  it('ignores later inserts of deleted messages', async () => {
    await MessageRepository.insertBatch(CHAT, [message('a', 1), message('b', 2), message('c', 3)]);
    await MessageRepository.delete('b');
    await MessageRepository.deleteAfter(CHAT, 'a');
    await MessageRepository.insertBatch(CHAT, [
      message('b', 2),
      message('a', 1, { content: 'again' }),
      message('c', 3),
      message('d', 4),
    ]);
    const left = await MessageRepository.getAllMessages(CHAT);
    expect(left.map(({ content }) => content)).toEqual(['again', 'd']);
  });

  it('removes the deleted times from the complete ranges', async () => {
    await MessageRepository.addCompleteRange(CHAT, { from: 0, to: 5 });
    await MessageRepository.addCompleteRange(CHAT, { from: 7, to: 9 });
    await MessageRepository.deleteOlderThan(CHAT, 3);
    expect(await MessageRepository.getCompleteRanges(CHAT)).toEqual([
      { from: 7, to: 9 },
      { from: 3, to: 5 },
    ]);
    await MessageRepository.addCompleteRange(CHAT, { from: 5, to: 7 });
    expect(await MessageRepository.getCompleteRanges(CHAT)).toEqual([{ from: 3, to: 9 }]);
    await MessageRepository.deleteAllByChatId(CHAT);
    expect(await MessageRepository.getCompleteRanges(CHAT)).toEqual([]);
  });
});

it('reverts the whole transaction if its work fails', async () => {
  const edit = (isFine: boolean) =>
    MessageRepository.inTransaction(async (messages) => {
      await messages.insertBatch(CHAT, [message('a', 1), message('b', 2)]);
      await messages.delete('a');
      // Reads that run at the same time must also work within a transaction.
      const [window, meta] = await Promise.all([
        messages.getMessageWindow(CHAT, 'b'),
        messages.getSyncMeta(CHAT),
      ]);
      if (!isFine) throw new Error('changed my mind');
      return [ids(window!.messages), meta.oldestMessageCreatedAt];
    });
  await expect(edit(false)).rejects.toThrow('changed my mind');
  expect(await MessageRepository.getCount(CHAT)).toBe(0);
  expect(await edit(true)).toEqual([['b'], 2]);
});

describe('pending and failed messages', () => {
  it('returns the newest pending and the oldest failed messages first', async () => {
    const all = [1, 2, 3].flatMap((time) => [
      message(`p${time}`, time, { syncStatus: 'pending' }),
      message(`f${time}`, time, { syncStatus: 'failed' }),
    ]);
    await MessageRepository.insertBatch(CHAT, all);
    await MessageRepository.insert('other', message('p9', 9));
    expect(ids(await MessageRepository.getPendingMessages(CHAT, 2))).toEqual(['p3', 'p2']);
    expect(ids(await MessageRepository.getPendingMessages())).toEqual(['p9', 'p3', 'p2', 'p1']);
    expect(ids(await MessageRepository.getFailedMessages(CHAT, 2))).toEqual(['f1', 'f2']);
    expect(await MessageRepository.getPendingCount(CHAT)).toBe(3);
    expect(await MessageRepository.getPendingCount()).toBe(4);
  });
});

describe('sync records', () => {
  it('ignore null in updates', async () => {
    await MessageRepository.updateSyncMeta(CHAT, { serverCursor: 'c', isMigrated: true });
    await MessageRepository.updateSyncMeta(CHAT, { serverCursor: null, lastSyncedAt: 7 });
    expect(await MessageRepository.needsMigration(CHAT)).toBe(false);
    await MessageRepository.updateSyncMeta(CHAT, { isMigrated: false });
    await MessageRepository.insert(CHAT, message('a', 3));
    expect(await MessageRepository.getSyncMeta(CHAT)).toEqual({
      chatId: CHAT,
      lastSyncedAt: 7,
      serverCursor: 'c',
      isMigrated: false,
      pendingUploadCount: 0,
      oldestMessageCreatedAt: 3,
    });
    expect(await MessageRepository.getSyncMeta('none')).toEqual({
      chatId: 'none',
      lastSyncedAt: 0,
      isMigrated: false,
      pendingUploadCount: 0,
    });
  });

  it('keep the changes of two concurrent updates', async () => {
    await Promise.all([
      MessageRepository.updateSyncMeta(CHAT, { clearMessagesTs: 5 }),
      MessageRepository.updateSyncMeta(CHAT, { pendingUploadCount: 2 }),
    ]);
    expect(await MessageRepository.getSyncMeta(CHAT)).toMatchObject({
      clearMessagesTs: 5,
      pendingUploadCount: 2,
    });
  });
});

describe('a cleared chat', () => {
  it('returns and counts only messages after the clear', async () => {
    await MessageRepository.insertBatch(CHAT, [message('a', 1), message('b', 2)]);
    await MessageRepository.updateSyncMeta(CHAT, { clearMessagesTs: 2 });
    expect(await MessageRepository.getChatList()).toMatchObject([
      { chatId: CHAT, lastMessage: { id: 'b' }, messageCount: 0 },
    ]);
    await MessageRepository.insert(CHAT, message('c', 3));
    expect(ids(await MessageRepository.getMessages(CHAT))).toEqual(['c']);
    expect(ids(await MessageRepository.getAllMessages(CHAT))).toEqual(['a', 'b', 'c']);
  });

  it('shows new messages even if the clock of the phone is slow', async () => {
    const seen = message('old', 10);
    await MessageRepository.insert(CHAT, seen);
    await MessageRepository.updateSyncMeta(CHAT, { clearMessagesTs: 1000 });
    await MessageRepository.insert(CHAT, message('z', 20));
    await MessageRepository.insertBatch(CHAT, [message('a', 22), message('b', 21), seen]);
    await MessageRepository.insert(CHAT, message('z', 20, { content: 'again' }));
    await MessageRepository.insert(CHAT, message('server', 30, { syncStatus: 'synced' }));
    expect(ids(await MessageRepository.getMessages(CHAT))).toEqual(['z', 'b', 'a']);
    // Start two inserts at the same time. Their messages must keep the order of the calls.
    await Promise.all(['y', 'x'].map((id) => MessageRepository.insert(CHAT, message(id, 40))));
    expect(ids(await MessageRepository.getMessages(CHAT))).toEqual(['z', 'b', 'a', 'y', 'x']);
  });
});

/*
 * Checks how a chat's messages are cut into pages and windows, and which message stands for each
 * day. Each test writes through `MessageRepository` after `createTestDatabase` has run, then reads
 * back through it. Ids are joined to one string, so an expected value such as "d e" checks the
 * selection and the order together.
 */
import type { LocalMessage } from '@/model';
import { createTestDatabase } from '../db/testing';
import { MessageRepository } from './MessageRepository';
import type { GetMessagesOptions } from './pages';

const CHAT = 'chat';
const message = (id: string, createdAt: number, role: LocalMessage['role'] = 'user') =>
  ({ id, role, content: id, createdAt }) satisfies LocalMessage;
/**
 * Passes undefined through, so a window that is null fails the comparison with the expected string
 * instead of throwing.
 */
const ids = (messages: LocalMessage[] | undefined) => messages?.map(({ id }) => id).join(' ');

beforeEach(createTestDatabase);

describe('a chat with several messages of the same time', () => {
  // "a" is hidden, because the chat was cleared after "a". "b" to "e" have the same time, so their
  // ids decide the order.
  beforeEach(async () => {
    // The rows are inserted out of order, so the order of insertion cannot produce the expected
    // pages by chance.
    await MessageRepository.insertBatch(CHAT, [
      message('g', 7),
      message('e', 5),
      message('c', 5),
      message('a', 1),
      message('d', 5),
      message('b', 5),
      message('f', 6),
    ]);
    // This has the same time as "b" to "e", so it would show up among them if a query did not
    // check the chat.
    await MessageRepository.insert('other', message('x', 5));
    await MessageRepository.updateSyncMeta(CHAT, { clearMessagesTs: 1 });
  });

  it.each<[string, GetMessagesOptions, string]>([
    ['the newest', { limit: 3 }, 'e f g'],
    ['before a message', { limit: 2, beforeId: 'e' }, 'c d'],
    ['after a message', { limit: 2, afterId: 'c' }, 'd e'],
    ['the newest between two', { limit: 2, afterId: 'b', beforeId: 'f' }, 'd e'],
    ['before a time', { beforeTime: 6 }, 'b c d e'],
    ['after a time', { limit: 1, afterTime: 5 }, 'f'],
    ['before a hidden message', { beforeId: 'a' }, ''],
    ['after a hidden message', { limit: 2, afterId: 'a' }, 'b c'],
    ['before a message of another chat', { limit: 2, beforeId: 'x' }, 'f g'],
    ['after an unknown message', { limit: 2, afterId: 'nobody' }, 'b c'],
  ])('returns the page: %s', async (_, options, expected) => {
    expect(ids(await MessageRepository.getMessages(CHAT, options))).toBe(expected);
  });

  // "b" has no more before it, because "a" is hidden. With radius 2, three messages after "b" are
  // read, "c d e": two are returned, and the third proves that there are more. Radius 0 counts as
  // 1, so "g" still gets "f".
  it.each([
    ['d', 1, 'c d e', true, true],
    ['b', 2, 'b c d', false, true],
    ['g', 0, 'f g', true, false],
    ['d', 20, 'b c d e f g', false, false],
  ])(
    'returns the window around "%s" with radius %i',
    async (id, radius, expected, before, after) => {
      const window = await MessageRepository.getMessageWindow(CHAT, id, radius);
      expect(ids(window?.messages)).toBe(expected);
      expect(window).toMatchObject({ hasMoreBefore: before, hasMoreAfter: after });
    },
  );

  it('returns no window around a message that is hidden or in another chat', async () => {
    expect(await MessageRepository.getMessageWindow(CHAT, 'a')).toBeNull();
    expect(await MessageRepository.getMessageWindow(CHAT, 'x')).toBeNull();
  });
});

it('returns the first message of each local day, from the user or the role', async () => {
  const at = (day: number, hour: number, minute: number) =>
    new Date(2026, 2, day, hour, minute).getTime();
  // "late" and "b" are two minutes apart but on different local days. "a" and "b" have the same
  // time, so the smaller id wins.
  await MessageRepository.insertBatch(CHAT, [
    message('hint', at(1, 9, 0), 'system'),
    message('late', at(1, 23, 59)),
    message('b', at(2, 0, 1)),
    message('a', at(2, 0, 1), 'assistant'),
    message('noon', at(2, 12, 0)),
    message('week', at(9, 23, 30)),
  ]);
  expect(await MessageRepository.getChatDateTargets(CHAT)).toEqual([
    { dateKey: '2026-03-01', messageId: 'late', timestamp: at(1, 23, 59) },
    { dateKey: '2026-03-02', messageId: 'a', timestamp: at(2, 0, 1) },
    { dateKey: '2026-03-09', messageId: 'week', timestamp: at(9, 23, 30) },
  ]);
});

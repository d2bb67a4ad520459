/*
 * Checks which messages end up in the prompt when stored and shown messages are merged. Each test
 * starts with a hundred stored messages, passes a different shown list and options to the reader,
 * and compares the result by time, id or content. Shown messages need not be stored, so a test can
 * tell the two sources apart.
 */
import type { Contact, LocalMessage } from '@/model';
import { MessageRepository } from '@/store';
import { createTestDatabase } from '@/store/db/testing';
import { messageIdsWithRunningUpload } from '../interruptedUploads';
import { readRecentMessages } from './readRecentMessages';

jest.mock('@/core/diagnostics', () => ({ logger: { error: jest.fn() }, reportError: jest.fn() }));

const role: Contact = { id: 'role', name: 'Mio', memoryCount: 30 };

/**
 * The time also sets the id and the role: odd times are the user's, even times the assistant's.
 * Tests rely on this, so m51 is a question and m52 its reply.
 */
const at = (time: number, changes: Partial<LocalMessage> = {}): LocalMessage => ({
  id: `m${time}`,
  role: time % 2 ? 'user' : 'assistant',
  content: JSON.stringify({ type: 'text', content: String(time) }),
  createdAt: time,
  syncStatus: 'synced',
  ...changes,
});
const range = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, i) => at(from + i));
const timesOf = (messages: LocalMessage[]) => messages.map(({ createdAt }) => createdAt);

beforeEach(async () => {
  await createTestDatabase();
  await MessageRepository.insertBatch('role', range(1, 100));
});

// With a limit of 30, the newest stored messages are 71 to 100. An unstored message 101 pushes out
// 71. When 52 is replaced, the window ends at question 51 and starts at 51 - 30 + 1 = 22.
it.each([
  ['the chat shows only its newest page', range(81, 100), {}, [71, 100]],
  ['the chat was opened at an old message', range(11, 30), {}, [71, 100]],
  ['the user has just written a message', range(81, 101), {}, [72, 101]],
  [
    'an old reply is replaced',
    range(31, 60),
    { replaces: range(52, 52), questionId: 'm51' },
    [22, 51],
  ],
])('reads as many messages as the role receives if %s', async (_, shown, options, [from, to]) => {
  const recentMessages = await readRecentMessages(role, shown, options);
  expect(timesOf(recentMessages)).toEqual(timesOf(range(from!, to!)));
});

it('prefers shown messages to stored ones, and leaves out texts that have not passed moderation', async () => {
  const recalled = at(99, { isRecalled: true });
  await MessageRepository.insert('role', at(101, { content: 'unchecked', syncStatus: 'local' }));
  const recentMessages = await readRecentMessages({ ...role, memoryCount: 2 }, [recalled], {});
  expect(recentMessages).toMatchObject([{ id: 'm99', isRecalled: true }, { id: 'm100' }]);
});

it('leaves out a replaced reply that has the same time as the question', async () => {
  // Both have time 101, so comparing times would keep the reply; only its id excludes it.
  const [question, reply] = [at(101), at(102, { createdAt: 101 })];
  const options = { questionId: 'm101', replaces: [reply] };
  const recentMessages = await readRecentMessages(role, [question, reply], options);
  expect(recentMessages.at(-1)).toEqual(question);
});

it('leaves out later messages of the user, which get their own reply', async () => {
  const options = { questionId: 'm97' };
  const recentMessages = await readRecentMessages(
    { ...role, memoryCount: 4 },
    range(90, 100),
    options,
  );
  // Message 99 is the user's and later than question 97, so it drops out and 96 fills the fourth
  // place. Replies 98 and 100 stay because nothing is being replaced.
  expect(timesOf(recentMessages)).toEqual([96, 97, 98, 100]);
});

it('counts an interrupted image upload as failed, unless the app is still working on it', async () => {
  const picture = (time: number) =>
    at(time, { content: '{"type":"user_image","status":"uploading"}', syncStatus: 'local' });
  await MessageRepository.insertBatch('role', [picture(101), picture(103)]);
  // Both pictures are stored as uploading; only membership in this shared set tells them apart.
  messageIdsWithRunningUpload.add('m103');
  const recentMessages = await readRecentMessages({ ...role, memoryCount: 2 }, [], {});
  expect(recentMessages.map(({ content }) => JSON.parse(content).status)).toEqual([
    'failed',
    'uploading',
  ]);
});

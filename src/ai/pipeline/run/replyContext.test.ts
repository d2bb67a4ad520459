import type { Contact, LocalMessage } from '@/model';
import { MessageRepository } from '@/store';
import { startFreshDatabase } from '@/store/db/testing';
import { mediaInWorkIds } from '../interruptedUploads';
import { readWindow } from './replyContext';

jest.mock('@/core/diagnostics', () => ({ logger: { error: jest.fn() }, reportError: jest.fn() }));

const role: Contact = { id: 'role', name: 'Mio', memoryCount: 30 };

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
  await startFreshDatabase();
  await MessageRepository.insertBatch('role', range(1, 100));
});

it.each([
  ['an open chat shows only its newest page', range(81, 100), {}, [71, 100]],
  ['it was opened at an old message', range(11, 30), {}, [71, 100]],
  ['something was written just now', range(81, 100), { newMsgs: [at(101)] }, [72, 101]],
  [
    'an old question is answered anew',
    [],
    { allMsgs: range(31, 51), replaces: range(52, 52) },
    [22, 51],
  ],
])('reads as much as the role receives when %s', async (_, shown, options, [from, to]) => {
  const window = await readWindow(role, shown, options);
  expect(timesOf(window)).toEqual(timesOf(range(from!, to!)));
});

it('goes by what the chat shows, and keeps back what nobody may read yet', async () => {
  const recalled = at(99, { isRecalled: true });
  await MessageRepository.insert('role', at(101, { content: 'unchecked', syncStatus: 'local' }));
  const window = await readWindow({ ...role, memoryCount: 2 }, [recalled], {});
  expect(window).toMatchObject([{ id: 'm99', isRecalled: true }, { id: 'm100' }]);
});

it('leaves out what the user has said since, which has an answer of its own', async () => {
  const options = { allMsgs: range(90, 100), questionId: 'm97' };
  const window = await readWindow({ ...role, memoryCount: 4 }, [], options);
  expect(timesOf(window)).toEqual([96, 97, 98, 100]);
});

it('does not wait for ever for a picture that was cut off', async () => {
  const picture = (time: number) =>
    at(time, { content: '{"type":"user_image","status":"uploading"}', syncStatus: 'local' });
  await MessageRepository.insertBatch('role', [picture(101), picture(103)]);
  mediaInWorkIds.add('m103');
  const window = await readWindow({ ...role, memoryCount: 2 }, [], {});
  expect(window.map(({ content }) => JSON.parse(content).status)).toEqual(['failed', 'uploading']);
});

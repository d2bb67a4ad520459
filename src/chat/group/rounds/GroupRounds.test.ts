import { getAiJson } from '@/ai';
import type { GroupMember } from '@/model';
import { cancelGroupRound, endGroupRounds } from './cancelGroupRound';
import { GroupRounds } from './GroupRounds';
import type { GroupRoundRequest } from './types';

jest.mock('@/platform/toast', () => ({}));
jest.mock('@/core/diagnostics', () => ({ logger: { log: jest.fn(), warning: jest.fn() } }));
jest.mock('@/ai', () => ({ ...jest.requireActual('@/ai'), getAiJson: jest.fn() }));

const members: GroupMember[] = [
  { roleId: 'mia', name: 'Mia' },
  { roleId: 'leo', name: 'Leo' },
];

const script = (...turns: [id: string, ...sentences: string[]][]): string =>
  turns
    .map(
      ([id, ...sentences]) =>
        `<turn speakerId="${id}">${sentences.map((said) => `<sentence>${said}</sentence>`).join('')}</turn>`,
    )
    .join('');

/** The AI's answers come when the test says so. */
let replies: { resolve: (reply: string) => void; reject: (error: Error) => void }[];
let log: string[];

beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(Math, 'random').mockReturnValue(0);
  log = [];
  replies = [];
  jest
    .mocked(getAiJson)
    .mockImplementation(() => new Promise((resolve, reject) => replies.push({ resolve, reject })));
});
afterEach(() => {
  endGroupRounds();
  jest.useRealTimers();
  jest.restoreAllMocks();
});

function start(rounds: GroupRounds, name: string, changes: Partial<GroupRoundRequest> = {}) {
  const ended = rounds.run({
    schedulerKey: 'group',
    members,
    context: [{ role: 'user', content: 'hi' }],
    cid: 'cid',
    enableMemories: false,
    onRoundReady: ({ messages }) => log.push(`${name} ready ${messages.length}`),
    onSenderMessage: ({ sequence, senderName, sentence }) =>
      log.push(`${name} ${sequence} ${senderName}: ${sentence}`),
    ...changes,
  });
  return ended.then(
    ({ status }) => void log.push(`${name} ${status}`),
    () => void log.push(`${name} failed`),
  );
}

const pass = (ms = 0) => jest.advanceTimersByTimeAsync(ms);

it('says one sentence after the other, with a longer pause before the next speaker', async () => {
  void start(new GroupRounds(), 'a');
  replies[0]!.resolve(script(['r1', 'one', 'two'], ['r2', 'three']));
  await pass();
  expect(log).toEqual(['a ready 3', 'a 0 Mia: one']);
  await pass(599);
  expect(log).toHaveLength(2);
  await pass(1);
  expect(log.at(-1)).toBe('a 1 Mia: two');
  await pass(799);
  expect(log).toHaveLength(3);
  await pass(1);
  expect(log.slice(3)).toEqual(['a 2 Leo: three', 'a completed']);
});

it.each([
  ['has spoken', () => replies[0]!.resolve(script(['r1', 'x', 'y'])), 'a completed'],
  ['has failed', () => replies[0]!.reject(new Error('x')), 'a failed'],
])('hands out a round once the one before it %s', async (_, end, last) => {
  const busy: boolean[] = [];
  const rounds = new GroupRounds((isBusy) => busy.push(isBusy));
  void start(rounds, 'a');
  void start(rounds, 'b');
  expect(replies).toHaveLength(2);
  replies[1]!.resolve(script(['r2', 'z']));
  await pass(10_000);
  expect(log).toEqual([]);
  end();
  await pass(10_000);
  expect(log.slice(log.indexOf(last))).toEqual([last, 'b ready 1', 'b 0 Leo: z', 'b completed']);
  expect(busy).toEqual([true, true, true, false]);
});

it.each([
  ['a newer screen of the group', (newer: GroupRounds) => void start(newer, 'b')],
  ['the end of the group', () => cancelGroupRound('group')],
  ['the sign-out', () => endGroupRounds()],
])('%s ends the rounds, and what they have yet to say', async (_, end) => {
  const rounds = new GroupRounds();
  const newer = new GroupRounds();
  void start(rounds, 'speaking');
  void start(rounds, 'asking');
  replies[0]!.resolve(script(['r1', 'one', 'two']));
  await pass();
  end(newer);
  await pass();
  expect(log.slice(0, 2)).toEqual(['speaking ready 2', 'speaking 0 Mia: one']);
  expect(log.slice(2).sort()).toEqual(['asking aborted', 'speaking aborted']);

  // Their clean-up leaves the entry of the newer rounds alone.
  void start(newer, 'c');
  cancelGroupRound('group');
  await pass();
  expect(log).toContain('c aborted');
  // Nobody waits for an answer that nobody wants any more.
  void start(rounds, 'd');
  replies.at(-1)!.resolve(script(['r1', 'again']));
  await pass();
  expect(log.at(-1)).toBe('d completed');
});

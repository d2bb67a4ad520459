import { abortAllRunningTasksOfSession } from '@/core/events';
import { cancelGroupRound } from './cancelGroupRound';
import { GroupRoundQueue } from './GroupRoundQueue';

let log: string[];

/** Starts a round, which continues until the returned function `end` is called. */
function begin(queue: GroupRoundQueue, name: string) {
  let end = (): void => undefined;
  let signal: AbortSignal | undefined;
  const ended = new Promise<void>((resolve) => {
    end = resolve;
  });
  void queue.run('group', async (round) => {
    signal = round.signal;
    round.waitForEarlierRounds().then(
      () => log.push(`${name} may speak`),
      () => log.push(`${name} is cancelled`),
    );
    await ended;
  });
  return { signal: signal!, end };
}

const settle = () => new Promise((resolve) => setTimeout(resolve));

beforeEach(() => {
  log = [];
});

test('a round waits until all earlier rounds have ended', async () => {
  const busyStates: boolean[] = [];
  const queue = new GroupRoundQueue((isBusy) => busyStates.push(isBusy));
  const first = begin(queue, 'first');
  const second = begin(queue, 'second');
  const third = begin(queue, 'third');
  second.end();
  await settle();
  expect(log.sort()).toEqual(['first may speak', 'second is cancelled']);
  first.end();
  await settle();
  expect(log.at(-1)).toBe('third may speak');
  third.end();
  await settle();
  expect(busyStates).toEqual([true, true, true, true, true, false]);
});

test.each([
  [
    'another screen of the group begins a round',
    (newer: GroupRoundQueue) => begin(newer, 'newer').end(),
  ],
  ['the user cancels them', (_: GroupRoundQueue, queue: GroupRoundQueue) => queue.cancel()],
  ['the chat is cleared', () => cancelGroupRound('group')],
  ['the session ends', () => abortAllRunningTasksOfSession()],
])('all rounds are cancelled when %s', async (_, end) => {
  const queue = new GroupRoundQueue(() => undefined);
  const speaking = begin(queue, 'speaking');
  const waiting = begin(queue, 'waiting');
  await settle();
  end(new GroupRoundQueue(() => undefined), queue);
  await settle();
  expect([speaking.signal.aborted, waiting.signal.aborted]).toEqual([true, true]);
  expect(log).toContain('waiting is cancelled');

  // Ending an old round must not cancel the rounds of a newer screen.
  const newer = begin(new GroupRoundQueue(() => undefined), 'newer');
  speaking.end();
  waiting.end();
  await settle();
  expect(newer.signal.aborted).toBe(false);
  newer.end();
});

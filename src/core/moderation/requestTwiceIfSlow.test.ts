import { mockApi } from '@/session/testing';
import { toast } from '@/platform/toast';
import { AbortedError, abortAllRunningTasksOfSession } from '../events';
import { checkText } from './textChecks';

const APPROVED = { body: { isApproved: true } };
const SERVER_ERROR = { status: 500, body: { message: 'Internal Server Error' } };
const NO_CONNECTION = { status: 0 };

/** Sends responses after the given numbers of seconds, counted from the start of each request. */
function respondAfter(...responses: [seconds: number, response: object][]): string[] {
  const remaining = [...responses];
  return mockApi({
    'POST /v1/ai/text/check': () => {
      const [seconds, response] = remaining.shift()!;
      return new Promise((resolve) => setTimeout(() => resolve(response), seconds * 1000));
    },
  });
}

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test.each<[string, [number, object][], string]>([
  ['a fast response', [[7, APPROVED]], 'approved'],
  ['a fast failure', [[7, NO_CONNECTION]], 'failed'],
  [
    'no response to the first request',
    [
      [60, NO_CONNECTION],
      [1, APPROVED],
    ],
    'approved',
  ],
  [
    'a late error after the second request has succeeded',
    [
      [20, SERVER_ERROR],
      [1, APPROVED],
    ],
    'approved',
  ],
  [
    'a lost connection before the second request succeeds',
    [
      [9, NO_CONNECTION],
      [5, APPROVED],
    ],
    'approved',
  ],
  [
    'a lost connection of the second request',
    [
      [20, APPROVED],
      [1, NO_CONNECTION],
    ],
    'approved',
  ],
  [
    'two failures',
    [
      [9, NO_CONNECTION],
      [5, NO_CONNECTION],
    ],
    'failed',
  ],
])(
  'after %s, the check has one result and shows no other error',
  async (_, responses, expected) => {
    const showError = jest.spyOn(toast, 'error').mockClear();
    const calls = respondAfter(...responses);
    const result = checkText('hello', 'CHAT_INPUT').then(
      () => 'approved',
      () => 'failed',
    );
    await jest.advanceTimersByTimeAsync(70_000);
    await expect(result).resolves.toBe(expected);
    expect(calls).toHaveLength(responses.length);
    expect(showError).not.toHaveBeenCalled();
  },
);

test('after a sign-out, a slow check is not sent again', async () => {
  const calls = respondAfter([60, APPROVED]);
  const checking = checkText('hello', 'CHAT_INPUT');
  const rejection = expect(checking).rejects.toThrow(AbortedError);
  await jest.advanceTimersByTimeAsync(1000);
  abortAllRunningTasksOfSession();
  await jest.advanceTimersByTimeAsync(70_000);
  await rejection;
  expect(calls).toHaveLength(1);
});

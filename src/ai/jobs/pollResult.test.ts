import { logger } from '@/core/diagnostics';
import { abortAllRunningTasksOfSession } from '@/core/events';
import { isAuditRejectError } from './jobErrors';
import { pollResult, type AiJobDetails } from './pollResult';

const PENDING: AiJobDetails = { status: 'pending' };
const NETWORK_ERROR = new Error('Network Error');

beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(logger, 'error').mockImplementation(() => {});
});
afterEach(() => jest.useRealTimers());

/**
 * Polls a job. The server returns `answers` one after another, and then repeats the last answer.
 */
async function poll(answers: (AiJobDetails | Error)[], timing = {}) {
  const start = Date.now();
  const requestTimes: number[] = [];
  const getDetails = async () => {
    const answer = answers[Math.min(requestTimes.length, answers.length - 1)]!;
    requestTimes.push(Date.now() - start);
    if (answer instanceof Error) throw answer;
    return answer;
  };
  const options = { id: 'job', interval: 5000, maxTime: 60000, ...timing };
  const outcome = pollResult(getDetails, options).catch((error: unknown) => error);
  await jest.runAllTimersAsync();
  return { requestTimes, outcome: await outcome };
}

it('continues after failed requests, and resolves to the text', async () => {
  const answers = [
    NETWORK_ERROR,
    PENDING,
    NETWORK_ERROR,
    { status: 'completed', completion: 'hi' },
  ];
  const { requestTimes, outcome } = await poll(answers, { initialDelay: 6000 });
  expect(outcome).toBe('hi');
  expect(requestTimes).toEqual([6000, 11000, 16000, 21000]);
});

const QUOTED = '```json\n[{"type":"text","content":"a </think> b"}]\n```';

it.each([
  ['<think>She is sad.</think>\nPoor you!', 'Poor you!'],
  [QUOTED, QUOTED],
])("removes the model's reasoning: %j", async (completion, text) => {
  expect((await poll([{ status: 'completed', completion }])).outcome).toBe(text);
});

it.each([
  ['does not end in time', [PENDING], '请求超时'],
  ['fails at first', [NETWORK_ERROR, NETWORK_ERROR, PENDING], '请求超时'],
  ['fails at the last request', [PENDING, NETWORK_ERROR], 'Network Error'],
])('rejects after the timeout when polling %s', async (_, answers, message) => {
  const { requestTimes, outcome } = await poll(answers);
  expect(outcome).toEqual(new Error(message));
  expect(requestTimes.at(-1)).toBe(60000);
});

it('sends the minimum number of requests, even if that exceeds the timeout', async () => {
  const { requestTimes } = await poll([PENDING], { interval: 70000, minRetries: 5 });
  expect(requestTimes).toHaveLength(6);
});

it('does not count the time in which the app was in the background', async () => {
  const getDetails = jest
    .fn<Promise<AiJobDetails>, []>()
    .mockResolvedValueOnce(PENDING)
    // The first request after the return to the foreground fails, because the network is not
    // connected yet.
    .mockRejectedValueOnce(NETWORK_ERROR)
    .mockResolvedValue({ status: 'completed', completion: 'hi' });
  const options = { id: 'job', interval: 5000, maxTime: 10_000, minRetries: 1 };
  const outcome = pollResult(getDetails, options);
  await jest.advanceTimersByTimeAsync(1000);
  jest.setSystemTime(Date.now() + 600_000);
  await jest.runAllTimersAsync();
  expect(await outcome).toBe('hi');
});

it('times out even if the clock is set back', async () => {
  const setClockBack = () => jest.setSystemTime(Date.now() - 86_400_000);
  const getDetails = jest.fn(async () => {
    setClockBack();
    return PENDING;
  });
  const outcome = pollResult(getDetails, { id: 'job', interval: 5000, maxTime: 10_000 });
  const failed = expect(outcome).rejects.toThrow();
  await jest.advanceTimersByTimeAsync(1000);
  setClockBack();
  await jest.advanceTimersByTimeAsync(30_000);
  await failed;
  expect(getDetails.mock.calls.length).toBeLessThan(6);
});

it('rejects at once when the job fails or is rejected, without logging the message', async () => {
  const failed = await poll([{ status: 'failed', errMsg: 'text of the user' }]);
  expect(failed.requestTimes).toHaveLength(1);
  expect(failed.outcome).toMatchObject({ message: 'text of the user', isBusinessError: true });
  expect(JSON.stringify(jest.mocked(logger.error).mock.calls)).not.toContain('text of the user');

  const rejected = await poll([PENDING, { status: 'rejected' }]);
  expect(rejected.requestTimes).toHaveLength(2);
  expect(isAuditRejectError(rejected.outcome)).toBe(true);
});

it.each([
  ['a request', 1, async () => PENDING],
  ['the last request, which then fails', 2, () => Promise.reject(NETWORK_ERROR)],
])('stops polling when the session ends during %s', async (_, requestCount, answer) => {
  const getDetails = jest.fn(async () => {
    if (getDetails.mock.calls.length < requestCount) return PENDING;
    abortAllRunningTasksOfSession();
    return answer();
  });
  const options = { id: 'job', interval: 5000, maxTime: 5000, minRetries: 1 };
  const failed = expect(pollResult(getDetails, options)).rejects.toThrow('Session ended');
  await jest.runAllTimersAsync();
  await failed;
  expect(getDetails).toHaveBeenCalledTimes(requestCount);
});

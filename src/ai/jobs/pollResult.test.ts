import { logger } from '@/core/diagnostics';
import { abortSession } from '@/core/events';
import { isAuditRejectError } from './jobErrors';
import { pollResult, type JobDetails } from './pollResult';

const PENDING: JobDetails = { status: 'pending' };
const LOST = new Error('Network Error');

beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(logger, 'error').mockImplementation(() => {});
});
afterEach(() => jest.useRealTimers());

/** Polls a job that gives the answers in turn, and the last one for ever. */
async function poll(answers: (JobDetails | Error)[], timing = {}) {
  const start = Date.now();
  const looks: number[] = [];
  const getDetails = async () => {
    const answer = answers[Math.min(looks.length, answers.length - 1)]!;
    looks.push(Date.now() - start);
    if (answer instanceof Error) throw answer;
    return answer;
  };
  const options = { id: 'job', interval: 5000, maxTime: 60000, ...timing };
  const outcome = pollResult(getDetails, options).catch((error: unknown) => error);
  await jest.runAllTimersAsync();
  return { looks, outcome: await outcome };
}

it('outlives lost answers and gives the completion', async () => {
  const answers = [LOST, PENDING, LOST, { status: 'completed', completion: 'hi' }];
  const { looks, outcome } = await poll(answers, { initialDelay: 6000 });
  expect(outcome).toBe('hi');
  expect(looks).toEqual([6000, 11000, 16000, 21000]);
});

const QUOTED = '```json\n[{"type":"text","content":"a </think> b"}]\n```';

it.each([
  ['<think>She is sad.</think>\nPoor you!', 'Poor you!'],
  [QUOTED, QUOTED],
])('keeps what a model thinks to itself: %j', async (completion, said) => {
  expect((await poll([{ status: 'completed', completion }])).outcome).toBe(said);
});

it.each([
  ['never answers in time', [PENDING], '请求超时'],
  ['fails at first only', [LOST, LOST, PENDING], '请求超时'],
  ['fails at the last look', [PENDING, LOST], 'Network Error'],
])('ends after its window when the job %s', async (_, answers, message) => {
  const { looks, outcome } = await poll(answers);
  expect(outcome).toEqual(new Error(message));
  expect(looks.at(-1)).toBe(60000);
});

it('looks its least number of times however long each takes', async () => {
  const { looks } = await poll([PENDING], { interval: 70000, minRetries: 5 });
  expect(looks).toHaveLength(6);
});

it('does not count the time in which the app was left', async () => {
  const getDetails = jest
    .fn<Promise<JobDetails>, []>()
    .mockResolvedValueOnce(PENDING)
    // The network comes back after the app.
    .mockRejectedValueOnce(LOST)
    .mockResolvedValue({ status: 'completed', completion: 'hi' });
  const options = { id: 'job', interval: 5000, maxTime: 10_000, minRetries: 1 };
  const outcome = pollResult(getDetails, options);
  await jest.advanceTimersByTimeAsync(1000);
  jest.setSystemTime(Date.now() + 600_000);
  await jest.runAllTimersAsync();
  expect(await outcome).toBe('hi');
});

it('gives up in time when the clock is put back', async () => {
  const getDetails = jest.fn(async () => PENDING);
  const outcome = pollResult(getDetails, { id: 'job', interval: 5000, maxTime: 10_000 });
  const failed = expect(outcome).rejects.toThrow();
  await jest.advanceTimersByTimeAsync(1000);
  jest.setSystemTime(Date.now() - 86_400_000);
  await jest.advanceTimersByTimeAsync(30_000);
  await failed;
  expect(getDetails.mock.calls.length).toBeLessThan(6);
});

it('ends at once with the verdict on a job, whose words stay out of the log', async () => {
  const failed = await poll([{ status: 'failed', errMsg: 'words of the user' }]);
  expect(failed.looks).toHaveLength(1);
  expect(failed.outcome).toMatchObject({ message: 'words of the user', isBusinessError: true });
  expect(JSON.stringify(jest.mocked(logger.error).mock.calls)).not.toContain('words of the user');

  const rejected = await poll([PENDING, { status: 'rejected' }]);
  expect(rejected.looks).toHaveLength(2);
  expect(isAuditRejectError(rejected.outcome)).toBe(true);
});

it('leaves the job alone once its session has ended', async () => {
  const getDetails = jest.fn(async () => {
    abortSession();
    return PENDING;
  });
  const outcome = pollResult(getDetails, { id: 'job', interval: 5000, maxTime: 60000 });
  const failed = expect(outcome).rejects.toThrow('Session ended');
  await jest.runAllTimersAsync();
  await failed;
  expect(getDetails).toHaveBeenCalledTimes(1);
});

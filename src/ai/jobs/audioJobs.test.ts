import { apiClient, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { QINIU_MEDIA_URLS } from '@/core/uploads';
import { getAiAudioAsync, removeParentheses } from './audioJobs';

const post = jest.spyOn(apiClient, 'post');
const get = jest.spyOn(apiClient, 'get');

const audioUrl = `${QINIU_MEDIA_URLS}tascal/tts/a.mp3`;

beforeEach(() => {
  jest.useFakeTimers({ now: 0 });
  jest.spyOn(logger, 'error').mockImplementation(() => {});
  post.mockReset().mockResolvedValue({ id: 'job' });
  get.mockReset();
});
afterEach(() => jest.useRealTimers());

test.each([
  ['Hi （waves） there (softly) you', 'Hi there you'],
  ['(one)(two) three', 'three'],
  ['never (closed', 'never (closed'],
  ['（a (b） c)', 'c)'],
  ['two\nlines　wide', 'two lines wide'],
  ['  ', '  '],
  ['(only this)', ''],
])('%j is spoken as %j', (text, spoken) => {
  expect(removeParentheses(text)).toBe(spoken);
});

it('speaks the whole text if all of it is in parentheses, and returns the duration', async () => {
  get.mockResolvedValueOnce({ status: 'completed', completion: audioUrl });
  get.mockResolvedValueOnce({ duration: 4.2 });
  expect(await getAiAudioAsync('(sighs)', 'f001')).toEqual({ data: audioUrl, duration: 4.2 });
  expect(post.mock.lastCall?.[1]).toMatchObject({ text: '(sighs)', voice: 'f001' });
  // Lists of recordings fetch missing durations in the background, so failures show no toasts.
  expect(get.mock.lastCall?.slice(1)).toEqual([{ key: 'tascal/tts/a.mp3' }, WITHOUT_ERROR_TOASTS]);
});

it('times out after ten seconds, and can continue with the same job later', async () => {
  const requestTimes: number[] = [];
  get.mockImplementation(async () => {
    requestTimes.push(Date.now());
    return { status: 'pending' };
  });
  const onJob = jest.fn();
  const job = { idempotencyKey: 'key', onJob };
  const failure = getAiAudioAsync('Hi', 'f001', job).catch((error: Error) => error);
  await jest.advanceTimersByTimeAsync(12_500);
  expect(await failure).toMatchObject({ message: '请求超时' });
  expect(requestTimes).toEqual([0, 2500, 5000, 7500, 10_000]);
  expect(onJob.mock.calls).toEqual([['job']]);

  get.mockReset().mockResolvedValueOnce({ status: 'failed', errMsg: 'No' });
  await expect(getAiAudioAsync('Hi', 'f001', { ...job, jobId: 'job' })).rejects.toThrow('No');
  expect(post).toHaveBeenCalledTimes(1);
  expect(onJob).toHaveBeenLastCalledWith(undefined);
});

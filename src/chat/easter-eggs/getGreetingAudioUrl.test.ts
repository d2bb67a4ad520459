/*
 * Checks that a greeting is generated once per festival and voice, that a failure can be retried,
 * and that aborting a session discards its result. Each test uses its own voice id, because no
 * cache is cleared between the tests.
 */
import { getAiAudioAsync } from '@/ai/jobs/audioJobs';
import { abortAllRunningTasksOfSession } from '@/core/events';
import { EASTER_EGG_CONFIG } from './easterEggs';
import { getGreetingAudioUrl } from './getGreetingAudioUrl';

jest.mock('@/ai/jobs/audioJobs', () => ({ getAiAudioAsync: jest.fn() }));

beforeEach(() => {
  jest.mocked(getAiAudioAsync).mockResolvedValue({ data: 'greeting.mp3', duration: 2 });
});

test('a greeting is paid for only once, even if it is needed again during the generation', async () => {
  const getUrl = () => getGreetingAudioUrl(EASTER_EGG_CONFIG[0]!, 'f001');
  // Two calls overlap and the third follows their result, so both sharing a running job and
  // reusing a finished one are covered.
  const urls = [...(await Promise.all([getUrl(), getUrl()])), await getUrl()];
  expect(urls).toEqual(['greeting.mp3', 'greeting.mp3', 'greeting.mp3']);
  expect(getAiAudioAsync).toHaveBeenCalledTimes(1);
});

test('a failed greeting can be generated later', async () => {
  jest.mocked(getAiAudioAsync).mockRejectedValueOnce(new Error('offline'));
  expectLogs('Easter egg audio generation failed');
  const getUrl = () => getGreetingAudioUrl(EASTER_EGG_CONFIG[0]!, 'f002');
  expect([await getUrl(), await getUrl()]).toEqual([undefined, 'greeting.mp3']);
});

test('the next session generates its own greeting', async () => {
  const getUrl = () => getGreetingAudioUrl(EASTER_EGG_CONFIG[0]!, 'f003');
  let finish = (): void => undefined;
  jest
    .mocked(getAiAudioAsync)
    .mockReturnValueOnce(
      new Promise((resolve) => (finish = () => resolve({ data: 'old.mp3', duration: 2 }))),
    );
  const urlOfOldSession = getUrl();
  abortAllRunningTasksOfSession();
  const urlOfNewSession = getUrl();
  // The old job finishes after the new session has asked, so its late "old.mp3" must reach neither
  // caller.
  finish();
  expect([await urlOfOldSession, await urlOfNewSession]).toEqual([undefined, 'greeting.mp3']);
});

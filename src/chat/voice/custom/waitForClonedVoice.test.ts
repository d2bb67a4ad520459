import type { VoiceCloneResult } from '../service/voiceApi';
import { waitForClonedVoice } from './waitForClonedVoice';

type Response = VoiceCloneResult | Error;

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const down = new Error('down');
const done = { voiceId: 'v', previewAudioUrl: 'https://files.example/v.mp3' };
const translate = (text: string, values: Record<string, string> = {}) =>
  text.replace(/{{(\w+)}}/g, (_, name: string) => values[name] ?? '');

/**
 * Polls a simulated server. The server returns the given responses one after another, and then
 * repeats the last one.
 */
async function poll(responses: Response[], { signal } = new AbortController()) {
  let requestCount = 0;
  const fetchResult = async () => {
    const response = responses[Math.min(requestCount++, responses.length - 1)]!;
    if (response instanceof Error) throw response;
    return response;
  };
  const options = { id: 'job', maxTime: 40_000, interval: 3000, signal };
  const polling = waitForClonedVoice(fetchResult, options, translate).catch(
    (error: Error) => error.message,
  );
  await jest.advanceTimersByTimeAsync(60_000);
  return { outcome: await polling, requestCount };
}

test.each<[title: string, responses: Response[], outcome: unknown, requestCount: number]>([
  ['resolves to the voice after a failed request', [{}, down, done], done, 3],
  [
    'rejects at once with the error of the job',
    [{ error: { stage: 'clone', message: 'silence' } }, done],
    '克隆音频失败: silence',
    1,
  ],
  [
    'rejects with the message alone if the stage is unknown',
    [{ error: { stage: 'queue', message: 'full' } }],
    'full',
    1,
  ],
  ['times out if the job does not end', [{}], '请求超时', 15],
  ['rejects with the failure of the last request', [{}, down], 'down', 15],
])('%s', async (_, responses, outcome, requestCount) => {
  expect(await poll(responses)).toEqual({ outcome, requestCount });
});

test('sends no more requests after an abort', async () => {
  const controller = new AbortController();
  setTimeout(() => controller.abort(), 4000);
  expect(await poll([{}], controller)).toEqual({
    outcome: 'The work was cancelled',
    requestCount: 2,
  });
});

test('does not count the time during which the phone has suspended the app', async () => {
  setTimeout(() => jest.setSystemTime(Date.now() + 600_000), 1000);
  expect(await poll([{}, down, {}, done])).toEqual({ outcome: done, requestCount: 4 });
});

import type { VoiceCloneResult } from '../service/voiceApi';
import { pollCloneJob } from './pollCloneJob';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const down = new Error('down');
const done = { voiceId: 'v', previewAudioUrl: 'https://files.example/v.mp3' };
const translate = (text: string, values: Record<string, string> = {}) =>
  text.replace(/{{(\w+)}}/g, (_, name: string) => values[name] ?? '');

/** The last answer is given from then on. */
async function poll(answers: (VoiceCloneResult | Error)[], { signal } = new AbortController()) {
  let looks = 0;
  const fetch = async () => {
    const answer = answers[Math.min(looks++, answers.length - 1)]!;
    if (answer instanceof Error) throw answer;
    return answer;
  };
  const options = { id: 'job', maxTime: 40_000, interval: 3000, signal };
  const ending = pollCloneJob(fetch, options, translate).catch((error: Error) => error.message);
  await jest.advanceTimersByTimeAsync(60_000);
  return { outcome: await ending, looks };
}

test.each<[what: string, answers: (VoiceCloneResult | Error)[], outcome: unknown, looks: number]>([
  ['a voice after a failed look', [{}, down, done], done, 3],
  [
    "the job's own error at once",
    [{ error: { stage: 'clone', message: 'silence' } }, done],
    '克隆音频失败: silence',
    1,
  ],
  [
    'the message alone for a stage without a name',
    [{ error: { stage: 'queue', message: 'full' } }],
    'full',
    1,
  ],
  ['an end to a job that never ends', [{}], '请求超时', 15],
  ['the failure of the last look', [{}, down], 'down', 15],
])('gives %s', async (_, answers, outcome, looks) => {
  expect(await poll(answers)).toMatchObject({ outcome, looks });
});

test('asks nothing more once nobody waits', async () => {
  const waiting = new AbortController();
  setTimeout(() => waiting.abort(), 4000);
  expect(await poll([{}], waiting)).toMatchObject({ outcome: undefined, looks: 2 });
});

test('a phone that was put away meanwhile still gets its voice', async () => {
  setTimeout(() => jest.setSystemTime(Date.now() + 600_000), 1000);
  expect(await poll([{}, down, {}, done])).toMatchObject({ outcome: done, looks: 4 });
});

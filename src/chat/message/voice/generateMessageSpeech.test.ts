import { getAiAudioAsync } from '@/ai/jobs/audioJobs';
import { JobFailedError } from '@/ai/jobs/jobErrors';
import { sensorTrack } from '@/core/analytics';
import { getAssets } from '@/core/balance';
import { abortAllRunningTasksOfSession } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import type { RoleVoiceMessageContent } from '@/model';
import { downloadSound } from '@/platform/audio';
import { settings } from '@/platform/settings';
import { toast } from '@/platform/toast';
import { generateMessageSpeech, type SpeechRequest } from './generateMessageSpeech';

jest.mock('@/core/analytics', () => ({ sensorTrack: { track: jest.fn() } }));
jest.mock('@/core/balance', () => ({ getAssets: jest.fn() }));
jest.mock('@/core/diagnostics', () => ({ logger: { warning: jest.fn(), error: jest.fn() } }));
jest.mock('@/ai/jobs/audioJobs', () => ({ getAiAudioAsync: jest.fn() }));
jest.mock('@/platform/audio', () => ({
  ...jest.requireActual('@/platform/audio/soundPaths'),
  downloadSound: jest.fn(),
}));

const generateAudio = jest.mocked(getAiAudioAsync);
const download = jest.mocked(downloadSound);
const convertToAudio = jest.fn();
const setBalance = (balance: number) =>
  queryClient.setQueryData([queryKeys.assets], { asset: { balance } });

const request = (messageId: string, changes: Partial<SpeechRequest> = {}): SpeechRequest => ({
  messageId,
  action: { type: 'voice_message', content: 'Hi' },
  contact: { id: 'c', name: 'Noa', voice: { voiceId: 'f001', frequency: 'always' } },
  updateVoiceMessage: convertToAudio,
  isRetry: false,
  ...changes,
});

beforeEach(() => {
  jest.clearAllMocks();
  setBalance(100);
  generateAudio
    .mockReset()
    .mockResolvedValue({ data: `${settings.mediaUrl}tascal/tts/a.wav`, duration: 2 });
  download.mockReset().mockResolvedValue('file:///documents/a.wav');
});
afterAll(() => queryClient.clear());

it('generates the audio once for simultaneous calls', async () => {
  const attempts = [generateMessageSpeech(request('once')), generateMessageSpeech(request('once'))];
  expect(await Promise.all(attempts)).toEqual(['stored', 'stored']);
  expect(generateAudio).toHaveBeenCalledTimes(1);
  expect(convertToAudio.mock.calls).toEqual([
    [
      'once',
      {
        content: 'Hi',
        url: 'file:///documents/a.wav',
        remoteUrl: 'tascal/tts/a.wav',
        duration: 2,
        convertedAt: expect.any(Number),
      },
    ],
  ]);
});

it('continues after a failure without generating the audio again', async () => {
  download.mockRejectedValueOnce(new Error('Network Error'));
  expect(await generateMessageSpeech(request('lost'))).toBe('failed');
  // The audio was paid for with the last Pirra.
  setBalance(0);
  jest.mocked(getAssets).mockResolvedValue({ asset: { balance: 0 } });
  expect(await generateMessageSpeech(request('lost'))).toBe('stored');
  expect(generateAudio).toHaveBeenCalledTimes(1);
  setBalance(100);

  generateAudio.mockImplementationOnce(async (_text, _voice, options) => {
    options?.onJob?.('slow');
    throw new Error('请求超时');
  });
  expect(await generateMessageSpeech(request('slow'))).toBe('failed');
  await generateMessageSpeech(request('slow'));
  expect(generateAudio.mock.lastCall?.[2]).toMatchObject({ jobId: 'slow' });

  const action: RoleVoiceMessageContent = {
    ...request('').action,
    remoteUrl: 'b.wav',
    duration: 7,
  };
  generateAudio.mockClear();
  setBalance(0);
  await generateMessageSpeech(request('stored', { action }));
  expect(generateAudio).not.toHaveBeenCalled();
  expect(download).toHaveBeenLastCalledWith('tascal/tts/b.wav');
  expect(convertToAudio.mock.lastCall?.[1]).toMatchObject({ duration: 7, remoteUrl: 'b.wav' });
});

it.each([
  ['a failed request', new Error('Network Error'), 'Network Error'],
  ['a failed job, whose error may quote the chat', new JobFailedError('Hi'), 'JobFailedError'],
])('sends the reason of %s to analytics', async (_, error, content) => {
  generateAudio.mockRejectedValueOnce(error);
  await generateMessageSpeech(request('tracked'));
  expect(jest.mocked(sensorTrack.track).mock.calls).toEqual([
    ['text_to_voice_failed', { content_info: { id: 'tracked', content, type: 'MESSAGE' } }],
  ]);
});

it('stores the job in the message and continues that job after a restart', async () => {
  generateAudio.mockImplementationOnce(async (_text, _voice, options) => {
    options?.onJob?.('paid');
    throw new Error('The page is gone');
  });
  await generateMessageSpeech(request('left'));
  expect(convertToAudio).toHaveBeenCalledWith('left', expect.objectContaining({ content: 'Hi' }));
  const action: RoleVoiceMessageContent = {
    ...convertToAudio.mock.lastCall?.[1],
    type: 'voice_message',
  };

  await generateMessageSpeech(request('found', { action }));
  expect(generateAudio.mock.lastCall?.[2]).toMatchObject({ jobId: 'paid' });
  expect(convertToAudio.mock.lastCall?.[1]).toHaveProperty('jobId', undefined);

  // The role gets another voice. The stored job belongs to the old voice, so it must not be used.
  const voice = { voiceId: 'f002', frequency: 'always' } as const;
  await generateMessageSpeech(
    request('changed', { action, contact: { id: 'c', name: 'Noa', voice } }),
  );
  expect(generateAudio.mock.lastCall?.[2]).toMatchObject({ jobId: undefined });
});

it('sends the same idempotency key for the same message and text', async () => {
  const keys = async (...requests: SpeechRequest[]) => {
    generateAudio.mockReset().mockRejectedValue(new Error('The answer is lost'));
    for (const one of requests) await generateMessageSpeech(one);
    return generateAudio.mock.calls.map(([, , options]) => options?.idempotencyKey);
  };
  const other: RoleVoiceMessageContent = { type: 'voice_message', content: 'Ho' };
  const [key, same, ...others] = await keys(
    request('key'),
    request('key'),
    request('key', { action: other }),
    request('another'),
  );
  expect(key).toBe(same);
  expect(new Set([key, ...others]).size).toBe(3);
});

it('refreshes a low balance, and generates nothing if the balance is empty', async () => {
  setBalance(1);
  jest.mocked(getAssets).mockResolvedValueOnce({ asset: { balance: 0 } });
  expect(await generateMessageSpeech(request('poor'))).toBe('skipped');
  expect(toast.error).toHaveBeenCalledWith(expect.any(String), { id: 'no-pirra-balance' });
  expect(generateAudio).not.toHaveBeenCalled();

  // If the balance can neither be read from the cache nor fetched, the request is sent anyway,
  // because the server checks the balance, too.
  queryClient.clear();
  jest.mocked(getAssets).mockRejectedValueOnce(new Error('Network Error'));
  expect(await generateMessageSpeech(request('unknown'))).toBe('stored');
});

it('generates nothing if the user signs out while the balance is being fetched', async () => {
  setBalance(1);
  jest.mocked(getAssets).mockImplementationOnce(async () => {
    abortAllRunningTasksOfSession();
    return { asset: { balance: 9 } };
  });
  expect(await generateMessageSpeech(request('signed out'))).toBe('skipped');
  expect(generateAudio).not.toHaveBeenCalled();
});

it('generates nothing without a voice or text', async () => {
  const contact = { id: 'c', name: 'Noa' };
  expect(await generateMessageSpeech(request('mute', { contact }))).toBe('failed');
  const action: RoleVoiceMessageContent = { type: 'voice_message', content: ' ' };
  expect(await generateMessageSpeech(request('empty', { action }))).toBe('skipped');
  expect(generateAudio).not.toHaveBeenCalled();
});

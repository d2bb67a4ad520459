import { AxiosError, type AxiosResponse } from 'axios';
import { sensorTrack } from '@/core/analytics';
import { apiClient, QUIETLY, readFailure } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getAiJson, type AiJobOptions, type AiJobType, type AiMessage } from './completionJob';

jest.mock('@/platform/toast', () => ({ toast: { error: jest.fn() } }));

const HELLO: AiMessage[] = [{ role: 'user', content: 'hello' }];
const polling = { initialDelay: 0, interval: 0, maxTime: 0, minRetries: 1 };

const post = jest.spyOn(apiClient, 'post');
const get = jest.spyOn(apiClient, 'get');

beforeEach(() => {
  jest.spyOn(logger, 'error').mockImplementation(() => {});
  post.mockReset().mockResolvedValue({ id: 'job' });
  get.mockReset().mockResolvedValue({ status: 'completed', completion: 'hi' });
});

const ask = (messages = HELLO, type?: AiJobType, options?: AiJobOptions) =>
  getAiJson(messages, { routingKey: 'chosen' }, type, { ...options, polling });

const lastBody = () => post.mock.calls.at(-1)![1] as Record<string, unknown>;

it('submits a job and gives its text', async () => {
  const isActivated = jest.spyOn(sensorTrack, 'setIsApiActivated');
  await expect(ask()).resolves.toBe('hi');
  expect(get).toHaveBeenCalledWith('/v1/ai/chat/completions/details', { id: 'job' }, QUIETLY);
  expect(isActivated).toHaveBeenLastCalledWith(true);
  expect(lastBody()).toEqual({
    routingKey: 'chosen',
    contentReviewGroup: 'ombrin_v1',
    messages: HELLO,
  });
});

it('sends only what belongs together', async () => {
  await ask(HELLO, 'summary', { botTemplateId: 'bot', cid: '' });
  expect(lastBody()).toMatchObject({ routingKey: 'auto', type: 'summary' });
  expect(lastBody()).not.toHaveProperty('botTemplateId');
  expect(lastBody()).not.toHaveProperty('cid');

  const whole = { botTemplateId: 'bot', botSettingVersion: '3', cid: 'c' };
  await ask(HELLO, undefined, whole);
  expect(lastBody()).toMatchObject(whole);
});

it('names its answer, so that it can be asked for once more', async () => {
  await ask(HELLO, undefined, { idempotencyKey: 'debt' });
  expect(lastBody()).toMatchObject({ idempotencyKey: 'debt' });
});

const noAnswer = new AxiosError('Network Error', AxiosError.ERR_NETWORK);
const answer = (status: number) =>
  new AxiosError('No', undefined, undefined, undefined, { status } as AxiosResponse);

it.each([
  ['completed', () => undefined, ['ordered', 'submitted', 'ended']],
  ['refused', () => post.mockRejectedValue(answer(402)), ['ordered', 'ended']],
  ['ordered without an answer', () => post.mockRejectedValue(noAnswer), ['ordered']],
  ['given to a server in trouble', () => post.mockRejectedValue(answer(504)), ['ordered']],
  ['not heard of again', () => get.mockRejectedValue(noAnswer), ['ordered', 'submitted']],
])('tells how far a job has come that is %s', async (_, prepare, states) => {
  prepare();
  const onJob = jest.fn();
  await ask(HELLO, undefined, { onJob }).catch(() => undefined);
  expect(onJob.mock.calls.map(([state]) => state)).toEqual(states);
});

it('gives a job up that still runs after five waits, so that another one can be ordered', async () => {
  get.mockResolvedValue({ status: 'pending' });
  post.mockResolvedValue({ id: 'slow' });
  const onJob = jest.fn();
  for (const jobId of [undefined, 'slow', 'slow', 'slow']) {
    await expect(ask(HELLO, undefined, { onJob, jobId })).rejects.toThrow('请求超时');
    expect(onJob).toHaveBeenLastCalledWith('submitted', 'slow');
  }
  await expect(ask(HELLO, undefined, { onJob, jobId: 'slow' })).rejects.toThrow('请求超时');
  expect(onJob).toHaveBeenLastCalledWith('ended', 'slow');
});

it("keeps files and ids of the role's messages from the model", async () => {
  const voice = JSON.stringify({
    type: 'voice_message',
    content: 'hi',
    url: 'file://a',
    duration: 2,
  });
  await ask([
    { role: 'assistant', content: voice },
    { role: 'user', content: voice },
    { role: 'assistant', content: 'plain' },
  ]);
  const messages = lastBody().messages as AiMessage[];
  expect(messages.map(({ content }) => content)).toEqual([
    '{"type":"voice_message","content":"hi"}',
    voice,
    'plain',
  ]);
});

const conflict = { code: 1213, message: 'BotSettingVersionConflict' };

it.each<[string, unknown, string, object]>([
  ['a refusal with a code', { response: { data: conflict } }, conflict.message, conflict],
  [
    'a server in trouble',
    { response: { status: 502, data: '<html>' }, message: 'Request failed with status code 502' },
    '服务器出了点问题，请稍后再试',
    { status: 502 },
  ],
  ['a text from the server', 'no such model', 'no such model', {}],
  ['a dead network', noAnswer, 'Network Error', { status: 0 }],
  ['something unknown', { odd: true }, '系统未知错误', {}],
])('reports %s', async (_, failure, message, answer) => {
  const isActivated = jest.spyOn(sensorTrack, 'setIsApiActivated');
  post.mockRejectedValue(failure);
  const error = await ask().catch((reason: unknown) => reason);
  expect(error).toMatchObject({ message, cause: failure });
  expect(readFailure(error)).toMatchObject(answer);
  expect(isActivated).toHaveBeenLastCalledWith(false);
});

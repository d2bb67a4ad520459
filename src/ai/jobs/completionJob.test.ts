import { AxiosError, type AxiosResponse } from 'axios';
import { sensorTrack } from '@/core/analytics';
import { apiClient, getServerError, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getAiJson, type CompletionJobOptions } from './completionJob';
import type { AiRequestMessage, CompletionJobType } from './completionRequest';

jest.mock('@/platform/toast', () => ({ toast: { error: jest.fn() } }));

const HELLO: AiRequestMessage[] = [{ role: 'user', content: 'hello' }];
const polling = { initialDelay: 0, interval: 0, maxTime: 0, minRetries: 1 };

const post = jest.spyOn(apiClient, 'post');
const get = jest.spyOn(apiClient, 'get');

beforeEach(() => {
  jest.spyOn(logger, 'error').mockImplementation(() => {});
  post.mockReset().mockResolvedValue({ id: 'job' });
  get.mockReset().mockResolvedValue({ status: 'completed', completion: 'hi' });
});

const ask = (messages = HELLO, type?: CompletionJobType, options?: CompletionJobOptions) =>
  getAiJson(messages, { routingKey: 'chosen' }, type, { ...options, polling });

const lastBody = () => post.mock.calls.at(-1)![1] as Record<string, unknown>;

it('submits a job and resolves to its text', async () => {
  const isActivated = jest.spyOn(sensorTrack, 'setIsApiActivated');
  await expect(ask()).resolves.toBe('hi');
  expect(get).toHaveBeenCalledWith(
    '/v1/ai/chat/completions/details',
    { id: 'job' },
    WITHOUT_ERROR_TOASTS,
  );
  expect(isActivated).toHaveBeenLastCalledWith(true);
  expect(lastBody()).toEqual({
    routingKey: 'chosen',
    contentReviewGroup: 'ombrin_v1',
    messages: HELLO,
  });
});

it('sends the bot only with the version of its settings, and no empty fields', async () => {
  await ask(HELLO, 'summary', { botTemplateId: 'bot', cid: '' });
  expect(lastBody()).toMatchObject({ routingKey: 'auto', type: 'summary' });
  expect(lastBody().botTemplateId).toBeUndefined();
  expect(lastBody().cid).toBeUndefined();

  const botOptions = { botTemplateId: 'bot', botSettingVersion: '3', cid: 'c' };
  await ask(HELLO, undefined, botOptions);
  expect(lastBody()).toMatchObject(botOptions);
});

it('sends the idempotency key', async () => {
  await ask(HELLO, undefined, { idempotencyKey: 'key' });
  expect(lastBody()).toMatchObject({ idempotencyKey: 'key' });
});

const noResponse = new AxiosError('Network Error', AxiosError.ERR_NETWORK);
const createHttpError = (status: number) =>
  new AxiosError('No', undefined, undefined, undefined, { status } as AxiosResponse);

it.each([
  ['completed', () => undefined, ['ordered', 'submitted', 'ended']],
  ['refused', () => post.mockRejectedValue(createHttpError(402)), ['ordered', 'ended']],
  ['without a response to the order', () => post.mockRejectedValue(noResponse), ['ordered']],
  ['answered with a server error', () => post.mockRejectedValue(createHttpError(504)), ['ordered']],
  [
    'submitted, but cannot be polled',
    () => get.mockRejectedValue(noResponse),
    ['ordered', 'submitted'],
  ],
])('reports the states of a job that is %s', async (_, prepare, states) => {
  prepare();
  const onJob = jest.fn();
  await ask(HELLO, undefined, { onJob }).catch(() => undefined);
  expect(onJob.mock.calls.map(([state]) => state)).toEqual(states);
});

it('reports a job as ended after five timeouts, so that a new one can be ordered', async () => {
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

it("does not send file paths and ids in the role's messages to the model", async () => {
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
  const messages = lastBody().messages as AiRequestMessage[];
  expect(messages.map(({ content }) => content)).toEqual([
    '{"type":"voice_message","content":"hi"}',
    voice,
    'plain',
  ]);
});

const conflict = { code: 1213, message: 'BotSettingVersionConflict' };

it.each<[string, unknown, string, object]>([
  ['an error with a code', { response: { data: conflict } }, conflict.message, conflict],
  [
    'a server error',
    { response: { status: 502, data: '<html>' }, message: 'Request failed with status code 502' },
    '服务器出了点问题，请稍后再试',
    { status: 502 },
  ],
  ['an error text without a response', 'no such model', 'no such model', {}],
  ['a network error', noResponse, 'Network Error', { status: 0 }],
  ['an unknown error', { odd: true }, '系统未知错误', {}],
])('rejects with a readable message after %s', async (_, failure, message, details) => {
  const isActivated = jest.spyOn(sensorTrack, 'setIsApiActivated');
  post.mockRejectedValue(failure);
  const error = await ask().catch((reason: unknown) => reason);
  expect(error).toMatchObject({ message, cause: failure });
  expect(getServerError(error)).toMatchObject(details);
  expect(isActivated).toHaveBeenLastCalledWith(false);
});

import { AxiosError, AxiosHeaders, type AxiosResponse } from 'axios';
import { toast } from '@/platform/toast';
import { AbortedError } from '../events/signals';
import type { ApiErrorBody, ApiFailure } from './apiFailure';
import {
  getServerWords,
  isAnswer,
  isRefused,
  isUnanswered,
  mayHaveHappened,
  readFailure,
} from './failures';
import { toRejection } from './rejection';
import { tellOnce } from './tellOnce';
import type { ApiRequestOptions } from './types';

jest.mock('@/platform/toast', () => ({ toast: { error: jest.fn() } }));

const config = { url: '/v1/chat/messages/sync', headers: new AxiosHeaders() };

function rejectionOf(status: number, data: ApiErrorBody, options?: ApiRequestOptions): unknown {
  const request = { ...config, ...options, headers: config.headers };
  const response: AxiosResponse = { status, data, statusText: '', headers: {}, config: request };
  return toRejection(new AxiosError('failed', 'ERR', request, {}, response) as ApiFailure);
}

test.each<[number, ApiErrorBody, boolean]>([
  [400, { message: 'm' }, true],
  [400, { message: 'm', error: 'Bad Request' }, true],
  [422, { message: 'm', error: { field: 'content' } }, true],
  [503, { message: 'm', error: 'Service Unavailable' }, false],
  [401, { message: 'm', error: 'Unauthorized' }, false],
])('an answer %i %j is final: %s', (status, body, isFinal) => {
  const rejection = rejectionOf(status, body);
  expect(isRefused(rejection)).toBe(isFinal);
  expect(readFailure(rejection)).toMatchObject({ status, message: 'm' });
  expect(isUnanswered(rejection)).toBe(false);
});

test.each([
  ['the body', rejectionOf(403, { code: 1211 })],
  ['a body that names an error too', rejectionOf(403, { code: 1211, error: 'Forbidden' })],
  ['the error in the body', rejectionOf(403, { error: { code: 1211 } })],
  ['the cause', new Error('x', { cause: { code: 1211 } })],
  ['the cause of the cause', new Error('x', { cause: rejectionOf(403, { code: 1211 }) })],
  ['the name alone', new Error('BotChatForbidden')],
])('an answer is found in %s', (_, failure) => {
  expect(isAnswer(failure, 1211, 'BotChatForbidden')).toBe(true);
  expect(isAnswer(failure, 1212, 'BotChatNotFound')).toBe(false);
});

test('a balance that is used up is told by its number, whatever the body says', () => {
  const rejection = rejectionOf(402, { code: 7, message: 'm', error: 'Payment Required' });
  expect(readFailure(rejection)).toMatchObject({ status: 402, code: 1200 });
});

const failed = (code: string) => new AxiosError('failed', code, config);

test.each<[string, unknown, boolean]>([
  ['a lost answer', failed(AxiosError.ERR_NETWORK), true],
  ['a time that was up', failed(AxiosError.ECONNABORTED), true],
  ['what was made of a lost answer', new Error('x', { cause: failed('ERR_NETWORK') }), true],
  ['a gateway that gave up', rejectionOf(504, {}), true],
  ['a server in trouble that says why', rejectionOf(500, { error: 'Internal' }), true],
  ['an answer that came after the end of its session', new AbortedError(), true],
  ['a refusal', rejectionOf(409, { error: 'Conflict' }), false],
  ['a balance that is used up', rejectionOf(402, {}), false],
  ['a fault of the app', new TypeError('x is undefined'), false],
])('after %s the server may have done it: %#', (_, failure, mayHave) => {
  expect(mayHaveHappened(failure)).toBe(mayHave);
});

test('only a request that got no answer is unanswered', () => {
  expect(isUnanswered(failed(AxiosError.ERR_NETWORK))).toBe(true);
  expect(isUnanswered(failed(AxiosError.ERR_CANCELED))).toBe(false);
  expect(isUnanswered(new TypeError('a fault of the app'))).toBe(false);
  expect([undefined, null, 'text'].map((it) => readFailure(it).status)).toEqual([0, 0, 0]);
  expect(getServerWords(failed(AxiosError.ERR_NETWORK))).toBeUndefined();
});

describe('the one toast of a failure', () => {
  const host = { providerKey: 'modal' };
  /** What shows in the end. */
  const getToast = () => jest.mocked(toast.error).mock.lastCall;

  test.each<[string, number, ApiErrorBody, ApiRequestOptions, string]>([
    ['the server says why', 409, { message: 'taken' }, {}, 'taken'],
    ['it says so beside an error', 409, { message: 'taken', error: 'Conflict' }, {}, 'taken'],
    ['it is out of balance', 402, { message: 'top up' }, {}, 'top up'],
    ['it is in trouble', 500, { message: 'Internal Server Error' }, {}, 'not saved'],
    ['its answer is for the app', 404, { message: 'BotChatNotFound' }, {}, 'not saved'],
    ['the request was silent', 400, { message: 'taken' }, { hideError: true }, 'not saved'],
  ])('%s', (_, status, body, options, text) => {
    const failure = rejectionOf(status, body, options);
    tellOnce(new Error('save', { cause: failure }), 'not saved');
    expect(getToast()).toEqual([text, { id: 'api-err-toast' }]);
    tellOnce(failure, 'not saved', host);
    expect(getToast()).toEqual([text, { id: 'api-err-toast', ...host }]);
  });

  test('nobody answers', () => {
    tellOnce(toRejection(new AxiosError('failed', 'ERR_NETWORK', config) as ApiFailure), 'offline');
    expect(getToast()).toEqual(['offline', { id: 'api-err-toast' }]);
  });
});

import { AxiosError, AxiosHeaders, type AxiosResponse } from 'axios';
import { inspect } from 'node:util';
import { crashReporting } from '@/platform/crash-reporting';
import { toast } from '@/platform/toast';
import { formatLogArgs } from '../diagnostics/formatLogArgs';
import { redactSecrets } from '../diagnostics/redact';
import { reportError } from '../diagnostics/reportError';
import { AbortedError } from '../events/signals';
import type { ApiErrorBody, ApiFailure } from './apiFailure';
import {
  describeErrorForLog,
  getServerError,
  getServerErrorText,
  hasErrorCode,
  isNetworkError,
  isRejectedByServer,
  mayServerHaveProcessedRequest,
} from './failures';
import { showApiErrorAndGetErrorToThrow } from './rejection';
import { showErrorToast } from './showErrorToast';
import type { ApiRequestOptions } from './types';

jest.mock('@/platform/toast', () => ({ toast: { error: jest.fn() } }));

const config = { url: '/v1/chat/messages/sync', headers: new AxiosHeaders() };

function rejectionOf(status: number, data: ApiErrorBody, options?: ApiRequestOptions): unknown {
  const request = { ...config, ...options, headers: config.headers };
  const response: AxiosResponse = { status, data, statusText: '', headers: {}, config: request };
  return showApiErrorAndGetErrorToThrow(
    new AxiosError('failed', 'ERR', request, {}, response) as ApiFailure,
  );
}

test.each<[number, ApiErrorBody, boolean]>([
  [400, { message: 'm' }, true],
  [400, { message: 'm', error: 'Bad Request' }, true],
  [422, { message: 'm', error: { field: 'content' } }, true],
  [503, { message: 'm', error: 'Service Unavailable' }, false],
  [401, { message: 'm', error: 'Unauthorized' }, false],
])('HTTP %i %j is a rejection by the server: %s', (status, body, isRejected) => {
  const rejection = rejectionOf(status, body);
  expect(isRejectedByServer(rejection)).toBe(isRejected);
  expect(getServerError(rejection)).toMatchObject({ status, message: 'm' });
  expect(isNetworkError(rejection)).toBe(false);
});

test.each([
  ['the body', rejectionOf(403, { code: 1211 })],
  ['a body that names an error too', rejectionOf(403, { code: 1211, error: 'Forbidden' })],
  ['the error in the body', rejectionOf(403, { error: { code: 1211 } })],
  ['the cause', new Error('x', { cause: { code: 1211 } })],
  ['the cause of the cause', new Error('x', { cause: rejectionOf(403, { code: 1211 }) })],
  ['the name alone', new Error('BotChatForbidden')],
])('an error code is found in %s', (_, failure) => {
  expect(hasErrorCode(failure, 1211, 'BotChatForbidden')).toBe(true);
  expect(hasErrorCode(failure, 1212, 'BotChatNotFound')).toBe(false);
});

test('HTTP 402 has the code for an insufficient balance, whatever the body says', () => {
  const rejection = rejectionOf(402, { code: 7, message: 'm', error: 'Payment Required' });
  expect(getServerError(rejection)).toMatchObject({ status: 402, code: 1200 });
});

test.each([
  [rejectionOf(400, { error: '"My text" is not allowed' }), 'HTTP 400'],
  [
    rejectionOf(422, { code: 7, error: { message: '"My text" is not allowed' } }),
    'HTTP 422, code 7',
  ],
  [new Error('Cannot decode'), 'Cannot decode'],
])('the log does not contain what the server quotes from the user (%#)', (error, text) => {
  expect(describeErrorForLog(error)).toBe(text);
  // Many callers log the whole error, not the text from `describeErrorForLog`.
  expect(formatLogArgs([redactSecrets(error)])).not.toContain('My text');

  jest.spyOn(console, 'error').mockImplementation();
  const capture = jest.spyOn(crashReporting, 'capture');
  reportError(new Error('Save failed', { cause: error }));
  expect(inspect(capture.mock.lastCall)).toContain('Save failed');
  expect(inspect(capture.mock.lastCall)).not.toContain('My text');
});

const failed = (code: string) => new AxiosError('failed', code, config);

test.each<[string, boolean, unknown]>([
  ['a lost connection', true, failed(AxiosError.ERR_NETWORK)],
  ['a timeout', true, failed(AxiosError.ECONNABORTED)],
  ['an error that wraps a lost connection', true, new Error('x', { cause: failed('ERR_NETWORK') })],
  ['a gateway timeout', true, rejectionOf(504, {})],
  ['a server error with a reason', true, rejectionOf(500, { error: 'Internal' })],
  ['the end of the session', true, new AbortedError()],
  ['a rejection', false, rejectionOf(409, { error: 'Conflict' })],
  ['an insufficient balance', false, rejectionOf(402, {})],
  ['an error in the app', false, new TypeError('x is undefined')],
])('after %s, the server may have carried out the request: %s', (_, mayHave, failure) => {
  expect(mayServerHaveProcessedRequest(failure)).toBe(mayHave);
});

test('only requests without a response are network errors', () => {
  expect(isNetworkError(failed(AxiosError.ERR_NETWORK))).toBe(true);
  expect(isNetworkError(failed(AxiosError.ERR_CANCELED))).toBe(false);
  expect(isNetworkError(new TypeError('an error in the app'))).toBe(false);
  expect([undefined, null, 'text'].map((error) => getServerError(error).status)).toEqual([0, 0, 0]);
  expect(getServerErrorText(failed(AxiosError.ERR_NETWORK))).toBeUndefined();
});

describe('the error toast', () => {
  const host = { providerKey: 'modal' };
  const getToast = () => jest.mocked(toast.error).mock.lastCall;

  test.each<[string, number, ApiErrorBody, ApiRequestOptions, string]>([
    ['shows the reason from the server', 409, { message: 'taken' }, {}, 'taken'],
    [
      'shows the reason from a response with an error field',
      409,
      { message: 'taken', error: 'Conflict' },
      {},
      'taken',
    ],
    ['shows the reason for an insufficient balance', 402, { message: 'top up' }, {}, 'top up'],
    [
      'shows the text of the caller for a server error',
      500,
      { message: 'Internal Server Error' },
      {},
      'not saved',
    ],
    [
      'shows the text of the caller for an error that the app handles',
      404,
      { message: 'BotChatNotFound' },
      {},
      'not saved',
    ],
    [
      'shows the text of the caller if the request hides errors',
      400,
      { message: 'taken' },
      { hideError: true },
      'not saved',
    ],
  ])('%s', (_, status, body, options, text) => {
    const failure = rejectionOf(status, body, options);
    showErrorToast(new Error('save', { cause: failure }), 'not saved');
    expect(getToast()).toEqual([text, { id: 'api-err-toast' }]);
    showErrorToast(failure, 'not saved', host);
    expect(getToast()).toEqual([text, { id: 'api-err-toast', ...host }]);
  });

  test('shows the text of the caller without a response', () => {
    showErrorToast(
      showApiErrorAndGetErrorToThrow(new AxiosError('failed', 'ERR_NETWORK', config) as ApiFailure),
      'offline',
    );
    expect(getToast()).toEqual(['offline', { id: 'api-err-toast' }]);
  });
});

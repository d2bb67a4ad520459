import { AxiosError, AxiosHeaders, type AxiosResponse } from 'axios';
import {
  WITHOUT_ERROR_TOASTS,
  type ApiErrorBody,
  type ApiFailure,
  type ApiRequestOptions,
} from '@/core/api';
import { showApiErrorAndGetErrorToThrow } from '@/core/api/rejection';
import { settings } from '@/platform/settings';
import { getFailureMessage } from './getFailureMessage';
import { AuditRejectError, JobFailedError, toJobError } from './jobErrors';

jest.mock('@/platform/toast', () => ({ toast: { error: jest.fn() } }));

/**
 * Returns the error that the API client throws for a failed HTTP response. The message of the
 * `AxiosError` is in Chinese, because the app must not depend on its wording.
 */
function failedRequest(
  status: number,
  data: ApiErrorBody = {},
  options: ApiRequestOptions = {},
): object {
  const config = { url: '/v1/ai/image', ...options, headers: new AxiosHeaders() };
  const response = { status, data, statusText: '', headers: {}, config } as AxiosResponse;
  return showApiErrorAndGetErrorToThrow(
    new AxiosError('要求失敗', 'ERR', config, {}, response) as ApiFailure,
  );
}

/** Returns the error that the API client throws if there is no response. */
const lostRequest = (code: string): object =>
  showApiErrorAndGetErrorToThrow(new AxiosError('Zeitüberschreitung', code) as ApiFailure);

const jobError = (status: number, data?: ApiErrorBody) =>
  toJobError(failedRequest(status, data, WITHOUT_ERROR_TOASTS));

const STORAGE = settings.storageUploadUrl;
const OFFLINE = 'No connection. Please check your network and try again.';
const SLOW = "The server isn't responding. Please try again later.";
const SIGN_IN = /sign in again/;
const TROUBLE = 'The server has a problem. Please try again later.';
const FALLBACK = 'Image not sent';

test.each<[what: string, failure: unknown, message: string | RegExp]>([
  ['no response', lostRequest('ERR_NETWORK'), OFFLINE],
  ['no response to a job request', toJobError(lostRequest('ERR_NETWORK')), OFFLINE],
  ['a timeout', lostRequest('ECONNABORTED'), SLOW],
  ["the server's reason", failedRequest(409, { message: 'taken' }), 'taken'],
  [
    "the server's message for users",
    failedRequest(400, { toast: 'Closed', message: 'E17' }),
    'Closed',
  ],
  [
    "the server's message for users about a job",
    jobError(400, { toast: 'Closed', message: 'E17' }),
    'Closed',
  ],
  ['a server error', failedRequest(500, { message: 'Internal Server Error' }), TROUBLE],
  ['a server error about a job', jobError(502), TROUBLE],
  ['a refused request without a reason', failedRequest(403), FALLBACK],
  [
    'a refused request that only names its status',
    failedRequest(400, { error: 'Bad Request' }),
    FALLBACK,
  ],
  ['a refused job without a reason', jobError(403), TROUBLE],
  ['a refused job that only names its status', jobError(400, { error: 'Bad Request' }), FALLBACK],
  ['an invalid token', jobError(401, { message: 'Unauthorized' }), SIGN_IN],
  ['a file that the storage service refuses', failedRequest(401, {}, { url: STORAGE }), FALLBACK],
  ['an insufficient balance', jobError(402, { message: 'top up' }), 'Not enough Pirra'],
  ['an outdated version of a role', jobError(409, { code: 1213 }), /updated/],
  ['a failed job', new JobFailedError('no face in it'), 'no face in it'],
  ['a failed job without a message', new JobFailedError(''), FALLBACK],
  ['a refusal by the content review', new AuditRejectError(), /did not pass review/],
  ['a translation key as the message', new Error('图片丢失'), /picture|image/i],
  [
    "an error of the phone's system",
    Object.assign(new Error('Kein Zugriff'), { code: 'E_IO' }),
    FALLBACK,
  ],
  [
    'a message for developers',
    new Error('File not found', { cause: new Error('ENOENT') }),
    FALLBACK,
  ],
  ['a bug in the app', new TypeError('x is not a function'), FALLBACK],
  ['a value that is no error', undefined, FALLBACK],
])('the user sees a helpful message after %s', (_, failure, message) => {
  expect(getFailureMessage(failure, '图片发送失败')).toMatch(message);
});

import { AxiosError, AxiosHeaders, type AxiosResponse } from 'axios';
import { QUIETLY, type ApiErrorBody, type ApiFailure, type ApiRequestOptions } from '@/core/api';
import { toRejection } from '@/core/api/rejection';
import { settings } from '@/platform/settings';
import { getFailureWords } from './getFailureWords';
import { AuditRejectError, JobFailedError, toJobError } from './jobErrors';

jest.mock('@/platform/toast', () => ({ toast: { error: jest.fn() } }));

/** What the API client gives for an answer. What a library says of it may be in any language. */
function failedRequest(
  status: number,
  data: ApiErrorBody = {},
  options: ApiRequestOptions = {},
): object {
  const config = { url: '/v1/ai/image', ...options, headers: new AxiosHeaders() };
  const response = { status, data, statusText: '', headers: {}, config } as AxiosResponse;
  return toRejection(new AxiosError('要求失敗', 'ERR', config, {}, response) as ApiFailure);
}

/** And for none. */
const lostRequest = (code: string): object =>
  toRejection(new AxiosError('Zeitüberschreitung', code) as ApiFailure);

const jobError = (status: number, data?: ApiErrorBody) =>
  toJobError(failedRequest(status, data, QUIETLY));

const STORAGE = settings.storageUploadUrl;
const OFFLINE = 'No connection. Please check your network and try again.';
const SLOW = "The server isn't responding. Please try again later.";
const SIGN_IN = /sign in again/;
const TROUBLE = 'The server has a problem. Please try again later.';
const FALLBACK = 'Image not sent';

test.each<[what: string, failure: unknown, words: string | RegExp]>([
  ['no answer', lostRequest('ERR_NETWORK'), OFFLINE],
  ['no answer about a job', toJobError(lostRequest('ERR_NETWORK')), OFFLINE],
  ['no answer in time', lostRequest('ECONNABORTED'), SLOW],
  ['a reason of the server', failedRequest(409, { message: 'taken' }), 'taken'],
  ['its words for the user', failedRequest(400, { toast: 'Closed', message: 'E17' }), 'Closed'],
  ['its words about a job', jobError(400, { toast: 'Closed', message: 'E17' }), 'Closed'],
  ['a server in trouble', failedRequest(500, { message: 'Internal Server Error' }), TROUBLE],
  ['a job for which it has no time', jobError(502), TROUBLE],
  ['a refusal without a reason', failedRequest(403), FALLBACK],
  ['a refusal that names its status', failedRequest(400, { error: 'Bad Request' }), FALLBACK],
  ['a job that is refused without a reason', jobError(403), TROUBLE],
  ['one whose refusal names its status', jobError(400, { error: 'Bad Request' }), FALLBACK],
  ['tokens that are worth nothing', jobError(401, { message: 'Unauthorized' }), SIGN_IN],
  ['a file that the storage refuses', failedRequest(401, {}, { url: STORAGE }), FALLBACK],
  ['a wallet that is empty', jobError(402, { message: 'top up' }), 'Not enough Pirra'],
  ['a role that has changed', jobError(409, { code: 1213 }), /updated/],
  ['a verdict on the job', new JobFailedError('no face in it'), 'no face in it'],
  ['a verdict without a word', new JobFailedError(''), FALLBACK],
  ['the content review', new AuditRejectError(), /did not pass review/],
  ['a text that the app throws', new Error('图片丢失'), /picture|image/i],
  ["a phone's own error", Object.assign(new Error('Kein Zugriff'), { code: 'E_IO' }), FALLBACK],
  ['a text for developers', new Error('File not found', { cause: new Error('ENOENT') }), FALLBACK],
  ['a fault of the app', new TypeError('x is not a function'), FALLBACK],
  ['what is no error', undefined, FALLBACK],
])('after %s the user reads what helps', (_, failure, words) => {
  expect(getFailureWords(failure, '图片发送失败')).toMatch(words);
});

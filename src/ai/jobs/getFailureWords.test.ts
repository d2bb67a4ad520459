import { AxiosError, AxiosHeaders, type AxiosResponse } from 'axios';
import type { ApiErrorBody, ApiFailure } from '@/core/api';
import { toRejection } from '@/core/api/rejection';
import { getFailureWords } from './getFailureWords';
import { AuditRejectError, JobFailedError, toJobError } from './jobErrors';

jest.mock('@/platform/toast', () => ({ toast: { error: jest.fn() } }));

const config = { url: '/v1/ai/image', headers: new AxiosHeaders() };

/** What the API client gives for an answer, or for none. */
function failedRequest(status?: number, data: ApiErrorBody = {}): object {
  const response = { status, data, statusText: '', headers: {}, config } as AxiosResponse;
  const failure = status
    ? new AxiosError(`Request failed with status code ${status}`, 'ERR', config, {}, response)
    : new AxiosError('Network Error', AxiosError.ERR_NETWORK, config);
  return toRejection(failure as ApiFailure);
}

const jobError = (...answer: Parameters<typeof failedRequest>) =>
  toJobError(failedRequest(...answer));

const OFFLINE = 'No connection. Please check your network and try again.';
const SIGN_IN = /sign in again/;
const TROUBLE = 'The server has a problem. Please try again later.';
const FALLBACK = 'Image not sent';

test.each<[what: string, failure: unknown, words: string | RegExp]>([
  ['no answer', failedRequest(), OFFLINE],
  ['no answer about a job', jobError(), OFFLINE],
  ['a reason of the server', failedRequest(409, { message: 'taken' }), 'taken'],
  ['its words for the user', failedRequest(400, { toast: 'Closed', message: 'E17' }), 'Closed'],
  ['its words about a job', jobError(400, { toast: 'Closed', message: 'E17' }), 'Closed'],
  ['a server in trouble', failedRequest(500, { message: 'Internal Server Error' }), TROUBLE],
  ['a job for which it has no time', jobError(502), TROUBLE],
  ['a refusal without a reason', failedRequest(403), FALLBACK],
  ['a refusal that names its status', failedRequest(400, { error: 'Bad Request' }), FALLBACK],
  ['a job that is refused without a reason', jobError(403), TROUBLE],
  ['tokens that are worth nothing', jobError(401, { message: 'Unauthorized' }), SIGN_IN],
  ['a wallet that is empty', jobError(402, { message: 'top up' }), 'Not enough Pirra'],
  ['a verdict on the job', new JobFailedError('no face in it'), 'no face in it'],
  ['a verdict without a word', new JobFailedError(''), FALLBACK],
  ['the content review', new AuditRejectError(), /did not pass review/],
  ['a text that the app throws', new Error('图片丢失'), /picture|image/i],
  ['a fault of the app', new TypeError('x is not a function'), FALLBACK],
  ['what is no error', undefined, FALLBACK],
])('after %s the user reads what helps', (_, failure, words) => {
  expect(getFailureWords(failure, '图片发送失败')).toMatch(words);
});

import { AxiosError, AxiosHeaders, type AxiosResponse } from 'axios';
import { toast } from '@/platform/toast';
import { showSignInError, UserFacingError } from './failures';

jest.mock('@/platform/toast', () => ({ toast: { error: jest.fn() } }));

const config = { url: '/v1/auth/loginOrSignup/email/verify', headers: new AxiosHeaders() };
const createNetworkError = (code: string) => new AxiosError('Zeitüberschreitung', code, config);
const createResponseError = (status: number, data = {}) =>
  new AxiosError('x', 'ERR', config, {}, { status, data, config } as AxiosResponse);

test.each<[what: string, failure: unknown, words: RegExp]>([
  ['no network', createNetworkError('ERR_NETWORK'), /^No connection/],
  ['a timeout', createNetworkError('ECONNABORTED'), /isn't responding/],
  ['a wrong code', createResponseError(401, { message: 'Wrong code' }), /^Wrong code$/],
  ['a rejection without a message', createResponseError(403), /^The server has a problem/],
  [
    'an error written for users',
    new UserFacingError('恢复失败', { cause: createNetworkError('X') }),
    /restor/i,
  ],
  ['an unexpected error', new Error('no such table'), /^Sign-in failed/],
])('shows a helpful message after %s', (_, failure, words) => {
  showSignInError(failure);
  expect(toast.error).toHaveBeenLastCalledWith(expect.stringMatching(words), expect.anything());
});

import { AxiosError, AxiosHeaders, type AxiosResponse } from 'axios';
import { toast } from '@/platform/toast';
import { ReadableError, tellFailure } from './failures';

jest.mock('@/platform/toast', () => ({ toast: { error: jest.fn() } }));

const config = { url: '/v1/auth/loginOrSignup/email/verify', headers: new AxiosHeaders() };
const lost = (code: string) => new AxiosError('Zeitüberschreitung', code, config);
const answered = (status: number, data = {}) =>
  new AxiosError('x', 'ERR', config, {}, { status, data, config } as AxiosResponse);

test.each<[what: string, failure: unknown, words: RegExp]>([
  ['no network', lost('ERR_NETWORK'), /^No connection/],
  ['no answer in time', lost('ECONNABORTED'), /isn't responding/],
  ['a wrong code', answered(401, { message: 'Wrong code' }), /^Wrong code$/],
  ['a refusal without a reason', answered(403), /^The server has a problem/],
  ['a withdrawal that failed', new ReadableError('恢复失败', { cause: lost('X') }), /restor/i],
  ['a fault on the way', new Error('no such table'), /^Sign-in failed/],
])('after %s who signs in reads what helps', (_, failure, words) => {
  tellFailure(failure);
  expect(toast.error).toHaveBeenLastCalledWith(expect.stringMatching(words), expect.anything());
});

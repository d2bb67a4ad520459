import { act, renderHook } from '@testing-library/react-native';
import { AxiosError, AxiosHeaders } from 'axios';
import type { ApiFailure } from '@/core/api';
import { showApiErrorAndGetErrorToThrow } from '@/core/api/rejection';
import { toast } from '@/platform/toast';
import { useCodeEntry } from './useCodeEntry';

jest.mock('expo-router', () => ({}));

function failure(status?: number, data?: unknown): object {
  const config = { headers: new AxiosHeaders() };
  const response = { status: status ?? 0, data, statusText: '', headers: {}, config };
  const error = new AxiosError('failed', '', config, {}, status ? response : undefined);
  return showApiErrorAndGetErrorToThrow(error as ApiFailure);
}

test.each([
  ['is rejected', () => Promise.reject(failure(400, { toast: 'Wrong' })), '', false, 1],
  [
    'belongs to the phone number of another account',
    () => Promise.reject(failure(400, { code: 1005, toast: 'Taken' })),
    '123456',
    false,
    1,
  ],
  ['gets no response', () => Promise.reject(failure()), '123456', true, 1],
  ['causes a server error', () => Promise.reject(failure(502, '<html>')), '123456', true, 1],
  ['is interrupted', () => Promise.resolve(false), '123456', true, 0],
  ['is accepted', () => Promise.resolve(true), '123456', false, 0],
])('the state after a code %s', async (_, check, code, canRetry, messages) => {
  jest.mocked(toast.error).mockClear();
  const { result } = renderHook(() => useCodeEntry(6, check));
  await act(async () => result.current.enterText('Your code: 123 456'));
  expect(result.current).toMatchObject({ code, canRetry, isVerifying: false });
  expect(toast.error).toHaveBeenCalledTimes(messages);
});

test('another digit after a complete code does not remove the option to check the code again', async () => {
  const { result } = renderHook(() => useCodeEntry(6, async () => false));
  await act(async () => result.current.enterText('123456'));
  await act(async () => result.current.addDigit('7'));
  expect(result.current).toMatchObject({ code: '123456', canRetry: true });
});

test('only one check runs at a time, and input is ignored meanwhile', async () => {
  let answer = (_: boolean) => {};
  const check = jest.fn(() => new Promise<boolean>((resolve) => (answer = resolve)));
  const { result } = renderHook(() => useCodeEntry(6, check));
  await act(async () => result.current.enterText('12345'));
  expect(check).not.toHaveBeenCalled();
  await act(async () => result.current.enterText('123456'));
  await act(async () => {
    result.current.enterText('12345');
    void result.current.retry();
  });
  expect(result.current).toMatchObject({ code: '123456', isVerifying: true });
  await act(async () => answer(true));
  expect(check.mock.calls).toEqual([['123456']]);
});

import { act, renderHook, waitFor } from '@testing-library/react-native';
import { AxiosError, AxiosHeaders } from 'axios';
import { onSessionExpired, type ApiFailure } from '@/core/api';
import { showApiErrorAndGetErrorToThrow } from '@/core/api/rejection';
import { logger } from '@/core/diagnostics';
import { useToaster } from '@/platform/toast';
import { logoutSession } from '@/session';
import { createTokenPair, mockApi } from '@/session/testing';
import { verifyEmailCode } from '../auth/authApi';
import { signIn } from '../auth/signIn';
import { useCodeEntry } from './useCodeEntry';

jest.unmock('@backpackapp-io/react-native-toast/lib/commonjs/headless');
jest.mock('expo-router', () => ({ router: { canDismiss: () => false, replace: jest.fn() } }));

const config = { headers: new AxiosHeaders() };
const answer = { status: 400, data: { toast: 'Wrong' }, statusText: '', headers: {}, config };

/**
 * Simulates a server that rejects the code. Like the API client, shows the server's message in a
 * toast before rejecting.
 */
async function rejectCode(): Promise<boolean> {
  throw showApiErrorAndGetErrorToThrow(
    new AxiosError('failed', '', config, {}, answer) as ApiFailure,
  );
}

test.each([
  ['during the check', new Promise<boolean>(() => {})],
  ['after an interrupted check', Promise.resolve(false)],
])('the toast about a code disappears if the user leaves the screen %s', async (_, outcome) => {
  const toaster = renderHook(useToaster);
  const isToastVisible = () => toaster.result.current.toasts.some(({ visible }) => visible);
  const screen = renderHook(() => useCodeEntry(6, () => outcome));
  await act(async () => screen.result.current.enterText('123456'));
  expect(isToastVisible()).toBe(true);
  act(() => screen.unmount());
  expect(isToastVisible()).toBe(false);
});

test('each error message stays visible long enough to be read', async () => {
  jest.useFakeTimers();
  const { result } = renderHook(() => ({ entry: useCodeEntry(6, rejectCode), ...useToaster() }));
  const shown = () => result.current.toasts.filter((it) => it.visible).map((it) => it.message);
  // After the first attempt, wait until its toast is fading out. After the second attempt, wait
  // until its toast has disappeared.
  for (const pause of [1500, 10_000, 0]) {
    await act(async () => result.current.entry.enterText('123456'));
    await act(async () => jest.advanceTimersByTime(3000));
    expect(shown()).toEqual(['Wrong']);
    await act(async () => jest.advanceTimersByTime(pause));
  }
  jest.useRealTimers();
});

test.each([
  ['with a message', { message: 'Broken' }],
  ['without a message', {}],
])('an error %s right after the sign-in stays visible', async (_, body) => {
  jest.spyOn(logger, 'log').mockImplementation();
  onSessionExpired(() => logoutSession());
  mockApi({
    'POST /v1/auth/loginOrSignup/email/verify': {
      headers: createTokenPair('anna'),
      body: { isSignUp: false, profile: { uid: 'anna' } },
    },
    'GET /v1/files/query/paginate': { body: { files: [] } },
    'POST /app_auth_tokens.refresh': { status: 500, body },
  });
  const signInWithCode = async (code: string) => {
    const outcome = await signIn('email', () => verifyEmailCode('a@b.c', code));
    return outcome === 'signedIn';
  };
  const { result } = renderHook(() => ({
    entry: useCodeEntry(6, signInWithCode),
    ...useToaster(),
  }));
  await act(async () => result.current.entry.enterText('123456'));
  await waitFor(() => expect(result.current.entry.isVerifying).toBe(false));
  expect(result.current.toasts.filter(({ visible }) => visible)).toMatchObject([{ type: 'error' }]);
});

import { serveApi, storeSession, tokensOf } from '@/session/testing';
import { apiClient } from '.';

jest.mock('expo-router', () => ({ router: {} }));

const REFRESH = 'POST /app_auth_tokens.refresh';

test('new tokens are not renewed again before the browser can have written them down', async () => {
  jest.useFakeTimers();
  storeSession('old');
  let count = 0;
  const calls = serveApi({ [REFRESH]: () => ({ body: tokensOf(`new-${++count}`) }) });
  const renew = async () => (await apiClient.updateToken()).refreshToken;
  expect([await renew(), await renew()]).toEqual(['refresh-new-1', 'refresh-new-1']);
  expect(calls).toEqual([REFRESH]);

  jest.advanceTimersByTime(30_000);
  expect(await renew()).toBe('refresh-new-2');
  // Those of another sign-in are renewed as soon as somebody asks.
  storeSession('ben');
  expect(await renew()).toBe('refresh-new-3');
});

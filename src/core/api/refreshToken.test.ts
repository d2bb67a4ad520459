import { fakeDisk } from '@/platform/durable-storage/testing';

jest.mock('expo-router', () => ({ router: {} }));
jest.mock('@/platform/ids', () => ({ createId: () => 'device' }));
const mockDisk = fakeDisk();
jest.mock('@/platform/durable-storage', () => ({
  ...jest.requireActual('@/platform/durable-storage'),
  keepThroughCrashes: (key: string) => mockDisk.keepThroughCrashes(key),
}));

const REFRESH = 'POST /app_auth_tokens.refresh';

/** Loads the app anew, with what the browser has stored. */
function start() {
  jest.resetModules();
  // A package keeps watch over being there once.
  Object.assign(globalThis, { __JOTAI_DEFAULT_STORE__: undefined });
  return {
    ...require('@/session/testing'),
    ...require('./sessionCopy'),
    ...require('./tokens'),
    ...require('.'),
  } as typeof import('@/session/testing') &
    typeof import('./sessionCopy') &
    typeof import('./tokens') &
    typeof import('.');
}

test('new tokens are not renewed again before the browser can have written them down', async () => {
  jest.useFakeTimers();
  const { apiClient, serveApi, storeSession, tokensOf } = start();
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
  // Nor does a clock that is put back keep them new.
  jest.setSystemTime(Date.now() - 3_600_000);
  expect(await renew()).toBe('refresh-new-4');
  jest.useRealTimers();
});

const pairOf = (name: string) => ({ accessToken: `access-${name}`, refreshToken: name });
const originOf = (uid: string, isSignUp = false) =>
  JSON.stringify({ reply: { isSignUp, profile: { uid } } });
type App = ReturnType<typeof start>;

test.each<[string, (app: App) => unknown, string | undefined]>([
  [
    'several renewals and the end of the registration',
    ({ storeTokens, noteSessionOrigin }) => {
      storeTokens(pairOf('newest'));
      noteSessionOrigin(originOf('anna'));
    },
    'newest',
  ],
  ['a sign-out', ({ clearToken }) => clearToken(), undefined],
  [
    'the sign-in of another account',
    ({ storeTokens, noteSessionOrigin }) => {
      storeTokens(pairOf('ben'));
      noteSessionOrigin(originOf('ben'));
    },
    undefined,
  ],
])('after a crash that took back %s, the right tokens are renewed', async (_, change, renewed) => {
  const before = start();
  before.storeTokens(pairOf('old'));
  before.noteSessionOrigin(originOf('anna', true));
  localStorage.setItem('user_id', 'anna');
  mockDisk.flush();
  await change(before);
  await new Promise((resolve) => setTimeout(resolve, 5));
  mockDisk.crash();

  const { apiClient, serveApi, tokensOf, getRefreshToken } = start();
  expect(getRefreshToken()).toBe('old');
  const sent: unknown[] = [];
  serveApi({
    [REFRESH]: (_body, { headers }) => {
      sent.push(headers['x-zarp-refresh-token']);
      return { body: tokensOf('renewed') };
    },
  });
  const { token } = await apiClient.updateToken();
  expect([sent, token]).toEqual(renewed ? [[renewed], 'access-renewed'] : [[], null]);
});

import { createFakeDisk } from '@/platform/durable-storage/testing';

jest.mock('expo-router', () => ({ router: {} }));
jest.mock('@/platform/ids', () => ({ createId: () => 'device' }));
const mockDisk = createFakeDisk();
jest.mock('@/platform/durable-storage', () => ({
  ...jest.requireActual('@/platform/durable-storage'),
  createCrashSafeBackupStorage: (key: string) => mockDisk.createCrashSafeBackupStorage(key),
}));

const REFRESH = 'POST /app_auth_tokens.refresh';

/** Simulates a reload of the page: loads the modules again, which then read the stored data. */
function start() {
  jest.resetModules();
  // Remove the state library's global store. Otherwise, the library warns that it was loaded twice.
  Object.assign(globalThis, { __JOTAI_DEFAULT_STORE__: undefined });
  return {
    ...require('@/session/testing'),
    ...require('./sessionBackup'),
    ...require('./storedTokens'),
    ...require('./tokens'),
    ...require('.'),
  } as typeof import('@/session/testing') &
    typeof import('./sessionBackup') &
    typeof import('./storedTokens') &
    typeof import('./tokens') &
    typeof import('.');
}

test('new tokens are not used for a refresh until the browser has written them to the disk', async () => {
  jest.useFakeTimers();
  const { apiClient, mockApi, storeSession, createTokenPair } = start();
  storeSession('old');
  let count = 0;
  const calls = mockApi({ [REFRESH]: () => ({ body: createTokenPair(`new-${++count}`) }) });
  const refresh = async () => (await apiClient.updateToken()).refreshToken;
  expect([await refresh(), await refresh()]).toEqual(['refresh-new-1', 'refresh-new-1']);
  expect(calls).toEqual([REFRESH]);

  jest.advanceTimersByTime(30_000);
  expect(await refresh()).toBe('refresh-new-2');
  // Sign in as another user. After a sign-in, the app can refresh the tokens immediately, without
  // waiting until the browser has written them to the disk.
  storeSession('ben');
  expect(await refresh()).toBe('refresh-new-3');
  // Set the device's clock back by an hour, so that the last tokens seem to come from the future.
  // The app must still request new tokens.
  jest.setSystemTime(Date.now() - 3_600_000);
  expect(await refresh()).toBe('refresh-new-4');
  jest.useRealTimers();
});

test.each([
  ['while this tab waits for the other tab', 'waiting', [], 'refresh-other-tab'],
  ['during the request of this tab', 'requesting', [REFRESH], 'refresh-this-tab'],
])(
  'keeps only valid tokens if another tab refreshes the session %s',
  async (_, moment, expectedCalls, expectedToken) => {
    const { apiClient, mockApi, storeSession, createTokenPair, getRefreshToken } = start();
    storeSession('old');
    const refreshInOtherTab = () => {
      localStorage.setItem('accessToken', 'access-other-tab');
      localStorage.setItem('refreshToken', 'refresh-other-tab');
    };
    const request = (_name: string, _options: LockOptions, run: () => Promise<unknown>) => {
      if (moment === 'waiting') refreshInOtherTab();
      return run();
    };
    Object.defineProperty(navigator, 'locks', { value: { request }, configurable: true });
    const calls = mockApi({
      [REFRESH]: () => {
        if (moment === 'requesting') refreshInOtherTab();
        return { body: createTokenPair('this-tab') };
      },
    });
    await apiClient.updateToken();
    Reflect.deleteProperty(navigator, 'locks');
    expect(calls).toEqual(expectedCalls);
    expect(getRefreshToken()).toBe(expectedToken);
  },
);

test('does not replace the tokens of a user who signs in in another tab', async () => {
  const { apiClient, mockApi, storeSession, storeTokensOfNewSession, createTokenPair, getToken } =
    start();
  storeSession('anna');
  mockApi({
    [REFRESH]: () => {
      // The other tab has not stored the new user's id yet.
      storeTokensOfNewSession('ben');
      return { body: createTokenPair('anna-renewed') };
    },
  });
  await expect(apiClient.updateToken()).resolves.toEqual({ token: null });
  expect(getToken()).toBe('access-ben');
});

const createTokens = (name: string) => ({ accessToken: `access-${name}`, refreshToken: name });
const createOrigin = (uid: string, isSignUp = false) =>
  JSON.stringify({ reply: { isSignUp, profile: { uid } } });
type App = ReturnType<typeof start>;

test.each<[string, (app: App) => unknown, string | undefined]>([
  [
    'several refreshes and the end of the registration',
    ({ storeTokens, storeAndBackUpSignInDetails: recordSessionOrigin }) => {
      storeTokens(createTokens('newest'));
      recordSessionOrigin(createOrigin('anna'));
    },
    'newest',
  ],
  ['a sign-out', ({ apiClient }) => apiClient.clearToken(), undefined],
  [
    'the sign-in of another account',
    ({ storeTokens, storeAndBackUpSignInDetails: recordSessionOrigin }) => {
      storeTokens(createTokens('ben'));
      recordSessionOrigin(createOrigin('ben'));
    },
    undefined,
  ],
])(
  'after a crash that reverted %s, only valid tokens are refreshed',
  async (_, change, expectedToken) => {
    const before = start();
    before.storeTokens(createTokens('old'));
    before.storeAndBackUpSignInDetails(createOrigin('anna', true));
    localStorage.setItem('user_id', 'anna');
    mockDisk.flush();
    await change(before);
    await new Promise((resolve) => setTimeout(resolve, 5));
    mockDisk.crash();

    const { apiClient, mockApi, createTokenPair, getRefreshToken } = start();
    expect(getRefreshToken()).toBe('old');
    const sentTokens: unknown[] = [];
    mockApi({
      [REFRESH]: (_body, { headers }) => {
        sentTokens.push(headers['x-zarp-refresh-token']);
        return { body: createTokenPair('renewed') };
      },
    });
    const { token } = await apiClient.updateToken();
    expect([sentTokens, token]).toEqual(
      expectedToken ? [[expectedToken], 'access-renewed'] : [[], null],
    );
  },
);

/**
 * Stores new tokens, simulates a browser crash that restores the old tokens, and restarts the app.
 */
async function restartAfterLostRefresh(): Promise<App> {
  const before = start();
  before.storeTokens(createTokens('old'));
  before.storeAndBackUpSignInDetails(createOrigin('anna'));
  localStorage.setItem('user_id', 'anna');
  mockDisk.flush();
  before.storeTokens(createTokens('newest'));
  await new Promise((resolve) => setTimeout(resolve, 5));
  mockDisk.crash();
  return start();
}

test('if the backup is read too late for a refresh after a crash, it repairs the session for the next refresh', async () => {
  const { apiClient, mockApi, getRefreshToken } = await restartAfterLostRefresh();
  const sentTokens: unknown[] = [];
  mockApi({
    [REFRESH]: (_body, { headers }) => {
      sentTokens.push(headers['x-zarp-refresh-token']);
      return { status: 502 };
    },
  });
  const { get } = mockDisk.store;
  let finishReading = () => {};
  const slowRead = new Promise<void>((resolve) => (finishReading = resolve));
  jest.spyOn(mockDisk.store, 'get').mockImplementation((key) => slowRead.then(() => get(key)));

  jest.useFakeTimers();
  const firstRefresh = apiClient.updateToken();
  await jest.advanceTimersByTimeAsync(3000);
  await firstRefresh;
  jest.useRealTimers();
  finishReading();
  await apiClient.updateToken();
  expect(sentTokens).toEqual(['old', 'newest']);
  expect(getRefreshToken()).toBe('newest');
  jest.restoreAllMocks();
});

test('if the storage is full after a crash, the next refresh repairs the session', async () => {
  const { apiClient, mockApi, createTokenPair } = await restartAfterLostRefresh();
  mockApi({ [REFRESH]: () => ({ body: createTokenPair('renewed') }) });
  const setItem = jest.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('The quota has been exceeded.', 'QuotaExceededError');
  });
  expect(await apiClient.updateToken()).toEqual({ token: null });
  setItem.mockRestore();
  expect(await apiClient.updateToken()).toMatchObject({ token: 'access-renewed' });
});

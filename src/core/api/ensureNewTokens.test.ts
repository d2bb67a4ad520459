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
    ...require('./sessionBackup'),
    ...require('./storedTokens'),
    ...require('./tokens'),
    ...require('.'),
    // Last, because its `storeSession` must replace the function of the same name in `./tokens`.
    ...require('@/session/testing'),
  } as typeof import('@/session/testing') &
    typeof import('./sessionBackup') &
    typeof import('./storedTokens') &
    typeof import('./tokens') &
    typeof import('.');
}

type App = ReturnType<typeof start>;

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

describe.each([
  ['while this tab waits for the other tab', 'waiting', []],
  ['during the request of this tab', 'requesting', [REFRESH]],
])('if another tab changes the stored tokens %s', (_, moment, expectedCalls) => {
  /** Refreshes the tokens, and calls `changeInOtherTab` at the chosen moment. */
  async function refreshDuringChange(app: App, changeInOtherTab: () => void) {
    const request = (_name: string, _options: LockOptions, run: () => Promise<unknown>) => {
      if (moment === 'waiting') changeInOtherTab();
      return run();
    };
    Object.defineProperty(navigator, 'locks', { value: { request }, configurable: true });
    const calls = app.mockApi({
      [REFRESH]: () => {
        if (moment === 'requesting') changeInOtherTab();
        return { body: app.createTokenPair('this-tab') };
      },
    });
    const result = await app.apiClient.updateToken();
    Reflect.deleteProperty(navigator, 'locks');
    expect(calls).toEqual(expectedCalls);
    return result;
  }

  test('keeps the valid tokens of the same session', async () => {
    const app = start();
    app.storeSession('old');
    await refreshDuringChange(app, app.refreshTokensInOtherTab);
    const isThisTabLater = moment === 'requesting';
    expect(app.getRefreshToken()).toBe(isThisTabLater ? 'refresh-this-tab' : 'refresh-other-tab');
  });

  test('keeps the tokens of a user who signs in there', async () => {
    const app = start();
    app.storeSession('anna');
    // The other tab has not stored the new user's id yet.
    const result = await refreshDuringChange(app, () => app.storeTokensOfNewSession('ben'));
    expect(result).toEqual({ token: null });
    expect(app.getToken()).toBe('access-ben');
  });
});

const createTokens = (name: string) => ({ accessToken: `access-${name}`, refreshToken: name });
const createSignInDetails = (uid: string, isSignUp = false) =>
  JSON.stringify({ reply: { isSignUp, profile: { uid } } });

test.each<[string, (app: App) => unknown, string | undefined]>([
  [
    'several refreshes and the end of the registration',
    ({ storeTokens, changeStoredSession }) => {
      storeTokens(createTokens('newest'));
      void changeStoredSession({ signInDetailsJson: createSignInDetails('anna') });
    },
    'newest',
  ],
  ['a sign-out', ({ apiClient }) => apiClient.clearToken(), undefined],
  [
    'the sign-in of another account',
    ({ storeTokens, changeStoredSession }) => {
      storeTokens(createTokens('ben'));
      void changeStoredSession({ signInDetailsJson: createSignInDetails('ben') });
    },
    undefined,
  ],
])(
  'after a crash that reverted %s, only valid tokens are refreshed',
  async (_, change, expectedToken) => {
    const before = start();
    before.storeTokens(createTokens('old'));
    void before.changeStoredSession({ signInDetailsJson: createSignInDetails('anna', true) });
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
  void before.changeStoredSession({ signInDetailsJson: createSignInDetails('anna') });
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

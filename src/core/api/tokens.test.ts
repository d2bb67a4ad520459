import { createFakeDisk } from '@/platform/durable-storage/testing';

let mockDisk: ReturnType<typeof createFakeDisk>;
jest.mock('@/platform/durable-storage', () => ({
  ...jest.requireActual('@/platform/durable-storage'),
  createCrashSafeBackupStorage: (key: string) => mockDisk.createCrashSafeBackupStorage(key),
}));
jest.mock('@/platform/ids', () => ({ createId: () => 'device' }));
jest.mock('../widget/tokenEntry', () => ({ syncGeneralDataToWidget: () => undefined }));
jest.mock('../i18n', () => ({ i18n: {}, toBackendLanguageTag: () => 'en' }));

/** Simulates a reload of the page: loads the modules again, which then read the stored data. */
function start() {
  jest.resetModules();
  return {
    ...require('./tokens'),
    ...require('./tabSession'),
    ...require('./sessionBackup'),
    ...require('./storedTokens'),
  } as typeof import('./tokens') &
    typeof import('./tabSession') &
    typeof import('./sessionBackup') &
    typeof import('./storedTokens');
}
const createTokens = (name: string) => ({ accessToken: `access-${name}`, refreshToken: name });
const wait = () => new Promise((resolve) => setTimeout(resolve, 5));

beforeEach(() => {
  localStorage.clear();
  mockDisk = createFakeDisk();
});

test('a crash reverts neither the newest tokens nor a sign-out', async () => {
  let tokens = start();
  tokens.storeTokens(createTokens('anna'));
  void tokens.changeStoredSession({ signInDetailsJson: 'by e-mail' });
  tokens.storeTokens(createTokens('anna-renewed'));
  await wait();
  mockDisk.crash();

  tokens = start();
  expect(tokens.getToken()).toBeNull();
  const lost = await tokens.readChangeLostInCrash();
  const session = { ...createTokens('anna-renewed'), signInDetailsJson: 'by e-mail' };
  expect(lost).toEqual({ kind: 'signIn', session });
  tokens.storeTokens(session);
  expect(tokens.isThisBrowserTabSignedIn()).toBe(true);
  mockDisk.flush();

  // Simulate a slow disk. Signing out must wait until the disk has stored the sign-out.
  const { set } = mockDisk.store;
  mockDisk.store.set = async (...entry) => wait().then(() => set(...entry));
  await tokens.removeSessionAndDeviceId();
  mockDisk.crash();
  tokens = start();
  expect(tokens.getToken()).toBe('access-anna-renewed');
  await expect(tokens.readChangeLostInCrash()).resolves.toEqual({ kind: 'signOut' });
});

test('the backup does not bring a session back if the sign-out could not delete it', async () => {
  const tokens = start();
  tokens.storeTokens(createTokens('anna'));
  void tokens.changeStoredSession({ signInDetailsJson: 'by e-mail' });
  await wait();
  jest.spyOn(mockDisk.store, 'set').mockRejectedValue(new Error('The disk is broken'));
  await tokens.removeSessionAndDeviceId();
  await expect(start().readChangeLostInCrash()).resolves.toEqual({ kind: 'nothing' });
});

test('a user who signs in again with kept tokens still has the sign-in details', async () => {
  const tokens = start();
  tokens.storeTokens(createTokens('anna'));
  void tokens.changeStoredSession({ signInDetailsJson: 'by e-mail' });
  const restoreTokens = tokens.suspendSession();
  await wait();
  restoreTokens();
  await wait();
  mockDisk.crash();
  await expect(start().readChangeLostInCrash()).resolves.toMatchObject({
    session: { signInDetailsJson: 'by e-mail' },
  });
});

test('a sign-in while the backup is read does not count as lost', async () => {
  let tokens = start();
  tokens.storeTokens(createTokens('old'));
  mockDisk.flush();
  await tokens.removeSessionAndDeviceId();
  mockDisk.crash();

  tokens = start();
  const lost = tokens.readChangeLostInCrash();
  tokens.storeTokens(createTokens('anna'));
  void tokens.changeStoredSession({ signInDetailsJson: 'by e-mail' });
  await expect(lost).resolves.toEqual({ kind: 'nothing' });
});

test('after another tab has taken over the session, this tab is signed out until the page is reloaded', () => {
  const tokens = start();
  tokens.storeTokens(createTokens('anna'));
  expect(tokens.checkIsLoggedIn()).toBe(true);
  tokens.endSessionInThisBrowserTab();
  expect(tokens.checkIsLoggedIn()).toBe(false);
  expect(start().checkIsLoggedIn()).toBe(true);
});

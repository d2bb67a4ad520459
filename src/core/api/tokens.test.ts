import { fakeDisk } from '@/platform/durable-storage/testing';

let mockDisk: ReturnType<typeof fakeDisk>;
jest.mock('@/platform/durable-storage', () => ({
  ...jest.requireActual('@/platform/durable-storage'),
  keepThroughCrashes: (key: string) => mockDisk.keepThroughCrashes(key),
}));
jest.mock('@/platform/ids', () => ({ createId: () => 'device' }));
jest.mock('../widget/tokenEntry', () => ({ syncGeneralDataToWidget: () => undefined }));
jest.mock('../i18n', () => ({ i18n: {}, toBackendLanguageTag: () => 'en' }));

/** Loads the app anew, with what the browser has stored. */
function start() {
  jest.resetModules();
  return { ...require('./tokens'), ...require('./sessionCopy') } as typeof import('./tokens') &
    typeof import('./sessionCopy');
}
const pairOf = (name: string) => ({ accessToken: `access-${name}`, refreshToken: name });
const wait = () => new Promise((resolve) => setTimeout(resolve, 5));

beforeEach(() => {
  localStorage.clear();
  mockDisk = fakeDisk();
});

test('a session outlives a crash with its newest tokens, and ends with the sign-out', async () => {
  let tokens = start();
  tokens.storeTokens(pairOf('anna'));
  tokens.noteSessionOrigin('by e-mail');
  tokens.storeTokens(pairOf('anna-renewed'));
  await wait();
  mockDisk.crash();

  tokens = start();
  expect(tokens.getToken()).toBeNull();
  await expect(tokens.restoreLostSession()).resolves.toBe('by e-mail');
  expect([tokens.getToken(), tokens.getRefreshToken()]).toEqual([
    'access-anna-renewed',
    'anna-renewed',
  ]);
  expect(tokens.usesSession()).toBe(true);

  // The disk is slow, and the sign-out waits for it.
  const { set } = mockDisk.store;
  mockDisk.store.set = async (...entry) => wait().then(() => set(...entry));
  await tokens.clearToken();
  mockDisk.crash();
  tokens = start();
  await expect(tokens.restoreLostSession()).resolves.toBeNull();
  expect(tokens.getToken()).toBeNull();
});

test('tokens that the disk would not give up stay out after a sign-out', async () => {
  const tokens = start();
  tokens.storeTokens(pairOf('anna'));
  tokens.noteSessionOrigin('by e-mail');
  await wait();
  jest.spyOn(mockDisk.store, 'set').mockRejectedValue(new Error('The disk is broken'));
  await tokens.clearToken();
  await expect(start().restoreLostSession()).resolves.toBeNull();
});

test('tokens that were set aside come back with their origin', async () => {
  const tokens = start();
  tokens.storeTokens(pairOf('anna'));
  tokens.noteSessionOrigin('by e-mail');
  const putBack = tokens.setTokensAside();
  await wait();
  await expect(tokens.restoreLostSession()).resolves.toBeNull();
  putBack();
  await wait();
  mockDisk.crash();
  await expect(start().restoreLostSession()).resolves.toBe('by e-mail');
});

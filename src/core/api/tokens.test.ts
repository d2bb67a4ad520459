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
  return {
    ...require('./tokens'),
    ...require('./sessionCopy'),
    ...require('./storedTokens'),
  } as typeof import('./tokens') & typeof import('./sessionCopy') & typeof import('./storedTokens');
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
  const lost = await tokens.readLostSession();
  expect(lost).toEqual({ ...pairOf('anna-renewed'), origin: 'by e-mail' });
  tokens.storeTokens(lost!);
  expect(tokens.usesSession()).toBe(true);
  mockDisk.flush();

  // The disk is slow, and the sign-out waits for it.
  const { set } = mockDisk.store;
  mockDisk.store.set = async (...entry) => wait().then(() => set(...entry));
  await tokens.clearToken();
  mockDisk.crash();
  tokens = start();
  expect(tokens.getToken()).toBe('access-anna-renewed');
  await expect(tokens.readLostSession()).resolves.toBeNull();
});

test('tokens that the disk would not give up stay out after a sign-out', async () => {
  const tokens = start();
  tokens.storeTokens(pairOf('anna'));
  tokens.noteSessionOrigin('by e-mail');
  await wait();
  jest.spyOn(mockDisk.store, 'set').mockRejectedValue(new Error('The disk is broken'));
  await tokens.clearToken();
  await expect(start().readLostSession()).resolves.toBeUndefined();
});

test('tokens that were set aside come back with their origin', async () => {
  const tokens = start();
  tokens.storeTokens(pairOf('anna'));
  tokens.noteSessionOrigin('by e-mail');
  const putBack = tokens.setTokensAside();
  await wait();
  putBack();
  await wait();
  mockDisk.crash();
  await expect(start().readLostSession()).resolves.toMatchObject({ origin: 'by e-mail' });
});

test('a sign-in during the look for a lost session is none', async () => {
  const tokens = start();
  const lost = tokens.readLostSession();
  tokens.storeTokens(pairOf('anna'));
  tokens.noteSessionOrigin('by e-mail');
  await expect(lost).resolves.toBeUndefined();
});

test('nobody is signed in where another tab has taken the session, until the page is loaded anew', () => {
  const tokens = start();
  tokens.storeTokens(pairOf('anna'));
  expect(tokens.checkIsLoggedIn()).toBe(true);
  tokens.giveUpSession();
  expect(tokens.checkIsLoggedIn()).toBe(false);
  expect(start().checkIsLoggedIn()).toBe(true);
});

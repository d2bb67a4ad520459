import { router } from 'expo-router';
import { logger } from '@/core/diagnostics';
import { profileQuery } from '@/core/profile';
import { queryClient } from '@/core/query';
import { atomStore, momentsAtom, RESET, SyncStorage } from '@/core/state';
import { reloadPersistedAtom } from '@/core/state/createPersistedAtom';
import type { MomentItem } from '@/model';
import type { createFakeDisk } from '@/platform/durable-storage/testing';
import { toast } from '@/platform/toast';
import { isContactMemorySyncPaused } from '@/roles/memorySync/memorySyncPause';
import { logoutSession } from '@/session';
import { createTokenPair, mockApi } from '@/session/testing';
import { completeRegistration, isRegisteringAtom } from '../register/registration';
import { verifyEmailCode } from './authApi';
import { signIn } from './signIn';
import { markSignInComplete } from './signInAttempt';
import { restoreSignedInAccount } from './restoreSignedInAccount';
import { hasCompletedSignIn } from './unfinishedSignIn';

jest.mock('expo-router', () => ({ router: { canDismiss: () => false, replace: jest.fn() } }));
jest.mock('@/platform/files', () => ({
  files: {
    documentsDirectory: '',
    download: async () => ({ status: 200 }),
    readText: async () => '{"moments":"[{\\"id\\":\\"cloud\\"}]"}',
    delete: async () => undefined,
  },
}));
jest.mock('@/platform/durable-storage', () => {
  const disk = jest.requireActual('@/platform/durable-storage/testing').createFakeDisk();
  return { ...jest.requireActual('@/platform/durable-storage'), ...disk };
});
const disk = jest.requireMock<ReturnType<typeof createFakeDisk>>('@/platform/durable-storage');
jest.spyOn(logger, 'error').mockImplementation();
jest.spyOn(logger, 'log').mockImplementation();

const BACKUPS = 'GET /v1/files/query/paginate';
const createdAt = '2026-01-01T00:00:00Z';
const server = {
  'POST /v1/auth/loginOrSignup/email/verify': {
    headers: createTokenPair('anna'),
    body: { isSignUp: false, profile: { uid: 'anna' } },
  },
  'POST /app_auth_tokens.refresh': { body: createTokenPair('anna') },
  'GET /v1/user/profile': { body: { uid: 'anna' } },
  'POST /v1/bot/paginate': { body: { bots: [], hasMore: false } },
  [BACKUPS]: { body: { files: [{ url: 'a', createdAt }] } },
};

/** Begins a sign-in that never ends, because the server does not return the list of backups. */
async function beginSignIn(): Promise<void> {
  await new Promise<void>((resolve) => {
    const neverRespond = () => {
      resolve();
      return new Promise<never>(() => undefined);
    };
    mockApi({ ...server, [BACKUPS]: neverRespond });
    void signIn('email', () => verifyEmailCode('a@b.c', '123456'));
  });
  expect(SyncStorage.getItem('accessToken')).toBe('access-anna');
  expect(hasCompletedSignIn()).toBe(false);
  jest.clearAllMocks();
}

async function interruptSignIn(): Promise<void> {
  await beginSignIn();
  // Simulate a reload of the page, after which `isSigningIn` returns false.
  markSignInComplete();
}

beforeEach(() => {
  SyncStorage.getAllKeys().forEach(SyncStorage.removeItem);
  // Simulate that another user has closed the app on this device without signing out.
  SyncStorage.setItem('user_id', 'ben');
  atomStore.set(momentsAtom, [{ id: 'of-ben' } as MomentItem]);
});

test('does not interfere with a sign-in that the user has begun already', async () => {
  await beginSignIn();
  await restoreSignedInAccount();
  expect(SyncStorage.getItem('accessToken')).toBe('access-anna');
  expect(router.replace).not.toHaveBeenCalled();
});

test('continues a sign-in that a reload has interrupted, and restores the moments', async () => {
  await interruptSignIn();
  mockApi(server);
  await restoreSignedInAccount();
  expect(atomStore.get(momentsAtom)).toEqual([{ id: 'cloud' }]);
  expect(hasCompletedSignIn()).toBe(true);
  expect(jest.mocked(router.replace).mock.lastCall).toEqual(['/(tabs)']);

  atomStore.set(momentsAtom, RESET);
  const calls = mockApi(server);
  await restoreSignedInAccount();
  expect(calls).not.toContain(BACKUPS);
});

test('an app that closes during a sign-in never opens the account with data of another user', async () => {
  const openableSessions = new Set<string>();
  const { setItem } = SyncStorage;
  const storing = jest.spyOn(SyncStorage, 'setItem').mockImplementation((key, value) => {
    setItem(key, value);
    const [token, userId] = ['accessToken', 'user_id'].map(SyncStorage.getItem);
    if (hasCompletedSignIn()) openableSessions.add(`${token} with data of ${userId}`);
  });
  mockApi(server);
  disk.flush();
  await signIn('email', () => verifyEmailCode('a@b.c', '123456'));
  // The crash reverts Anna's sign-in, so the device has Ben's data again. The next start of the app
  // repeats Anna's sign-in.
  disk.crash();
  expect(SyncStorage.getItem('user_id')).toBe('ben');
  await restoreSignedInAccount();
  storing.mockRestore();
  expect(SyncStorage.getItem('user_id')).toBe('anna');
  expect([...openableSessions]).toEqual(['access-anna with data of anna']);
});

test('an interrupted sign-in deletes the data of another user even if a screen has loaded the profile', async () => {
  await interruptSignIn();
  SyncStorage.setItem('user_id', 'ben');
  atomStore.set(momentsAtom, [{ id: 'of-ben' } as MomentItem]);
  mockApi(server);
  await queryClient.fetchQuery(profileQuery);
  await restoreSignedInAccount();
  expect(atomStore.get(momentsAtom)).toEqual([{ id: 'cloud' }]);
});

test('continues an interrupted sign-in whose access token has expired', async () => {
  await interruptSignIn();
  // Because of this profile from an early app version, the sign-in requests the account's profile,
  // here with an expired access token.
  SyncStorage.setItem('profile', JSON.stringify({ id: 'ben', name: 'Ben' }));
  SyncStorage.setItem('user_id', 'ben');
  const PROFILE = 'GET /v1/user/profile';
  mockApi({
    ...server,
    'POST /app_auth_tokens.refresh': { body: createTokenPair('anna-renewed') },
    [PROFILE]: (_, { headers }) =>
      headers.get('x-zarp-access-token') === 'access-anna-renewed'
        ? { body: { uid: 'anna', nickname: 'Anna' } }
        : { status: 401 },
  });
  await restoreSignedInAccount();
  expect(atomStore.get(momentsAtom)).toEqual([{ id: 'cloud' }]);
  expect(hasCompletedSignIn()).toBe(true);
});

test('does not repeat a sign-in that begins while a slow disk is being read', async () => {
  const read = disk.store.get;
  let finishReading = (): void => undefined;
  const isRead = new Promise<void>((resolve) => {
    finishReading = resolve;
  });
  disk.store.get = (key) => isRead.then(() => read(key));
  const start = restoreSignedInAccount();
  await beginSignIn();
  const calls = mockApi(server);
  finishReading();
  await start;
  disk.store.get = read;
  expect(calls).toEqual([]);
});

test('signs the user out if the moments cannot be restored', async () => {
  await interruptSignIn();
  mockApi({ ...server, [BACKUPS]: { status: 503 } });
  await restoreSignedInAccount();
  expect(SyncStorage.getItem('accessToken')).toBeNull();
  expect(hasCompletedSignIn()).toBe(false);
  expect(toast.error).toHaveBeenCalledTimes(1);
  expect(router.replace).not.toHaveBeenCalledWith('/(tabs)');
});

test('opens the app if only the roles cannot be loaded', async () => {
  await interruptSignIn();
  // Put another user's data on the device. The sign-in pauses the upload of memories, and then
  // deletes this data. The upload must resume even if the roles cannot be loaded.
  SyncStorage.setItem('user_id', 'ben');
  mockApi({ ...server, 'POST /v1/bot/paginate': { status: 503 } });
  await restoreSignedInAccount();
  expect(atomStore.get(momentsAtom)).toEqual([{ id: 'cloud' }]);
  expect(isContactMemorySyncPaused()).toBe(false);
  expect(jest.mocked(router.replace).mock.lastCall).toEqual(['/(tabs)']);
});

test('does not restart the registration after a crash right at its end', async () => {
  const newcomer = { isSignUp: true, profile: { uid: 'anna' } };
  const VERIFY = 'POST /v1/auth/loginOrSignup/email/verify';
  mockApi({ ...server, [VERIFY]: { headers: createTokenPair('anna'), body: newcomer } });
  await signIn('email', () => verifyEmailCode('a@b.c', '123456'));
  expect(jest.mocked(router.replace).mock.lastCall).toEqual(['/register/username']);
  disk.flush();
  completeRegistration();
  await new Promise((resolve) => setTimeout(resolve, 5));
  disk.crash();
  reloadPersistedAtom('is_registering');
  expect(atomStore.get(isRegisteringAtom)).toBe(true);

  window.history.replaceState(null, '', '/register/username');
  await restoreSignedInAccount();
  window.history.replaceState(null, '', '/');
  expect(atomStore.get(isRegisteringAtom)).toBe(false);
  expect(jest.mocked(router.replace).mock.lastCall).toEqual(['/(tabs)']);
});

test.each([
  ['a sign-out', false],
  ['a sign-out and the next sign-in', true],
])('repeats %s that a crash has reverted', async (_, hasNextSignIn) => {
  mockApi(server);
  await signIn('email', () => verifyEmailCode('a@b.c', '123456'));
  disk.flush();
  await logoutSession();
  const bobsAccount = { isSignUp: false, profile: { uid: 'bob' } };
  mockApi({
    ...server,
    'POST /v1/auth/loginOrSignup/email/verify': {
      headers: createTokenPair('bob'),
      body: bobsAccount,
    },
    'POST /app_auth_tokens.refresh': { body: createTokenPair('bob') },
    'GET /v1/user/profile': { body: { uid: 'bob' } },
  });
  if (hasNextSignIn) await signIn('email', () => verifyEmailCode('b@b.c', '123456'));
  disk.crash();
  expect(SyncStorage.getItem('accessToken')).toBe('access-anna');

  await restoreSignedInAccount();
  expect(SyncStorage.getItem('accessToken')).toBe(hasNextSignIn ? 'access-bob' : null);
  expect(SyncStorage.getItem('user_id')).toBe(hasNextSignIn ? 'bob' : null);
  expect(hasCompletedSignIn()).toBe(hasNextSignIn);
});

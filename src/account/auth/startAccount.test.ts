import { router } from 'expo-router';
import { logger } from '@/core/diagnostics';
import { momentsAtom, RESET, store, SyncStorage } from '@/core/state';
import { readStoredAgain } from '@/core/state/persistedAtom';
import type { MomentItem } from '@/model';
import type { fakeDisk } from '@/platform/durable-storage/testing';
import { toast } from '@/platform/toast';
import { logoutSession } from '@/session';
import { serveApi, tokensOf } from '@/session/testing';
import { endRegistration, isRegisteringAtom } from '../register/registration';
import { verifyEmailCode } from './authApi';
import { signIn } from './signIn';
import { completeSignIn } from './signInAttempt';
import { startAccount } from './startAccount';
import { hasEntered } from './unfinishedSignIn';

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
  const disk = jest.requireActual('@/platform/durable-storage/testing').fakeDisk();
  return { ...jest.requireActual('@/platform/durable-storage'), ...disk };
});
const disk = jest.requireMock<ReturnType<typeof fakeDisk>>('@/platform/durable-storage');
jest.spyOn(logger, 'error').mockImplementation();
jest.spyOn(logger, 'log').mockImplementation();

const BACKUPS = 'GET /v1/files/query/paginate';
const createdAt = '2026-01-01T00:00:00Z';
const server = {
  'POST /v1/auth/loginOrSignup/email/verify': {
    headers: tokensOf('anna'),
    body: { isSignUp: false, profile: { uid: 'anna' } },
  },
  'POST /app_auth_tokens.refresh': { body: tokensOf('anna') },
  'GET /v1/user/profile': { body: { uid: 'anna' } },
  'POST /v1/bot/paginate': { body: { bots: [], hasMore: false } },
  [BACKUPS]: { body: { files: [{ url: 'a', createdAt }] } },
};

/** Until the moments are asked for. */
async function beginSignIn(): Promise<void> {
  await new Promise<void>((resolve) => {
    const neverAnswers = () => {
      resolve();
      return new Promise<never>(() => undefined);
    };
    serveApi({ ...server, [BACKUPS]: neverAnswers });
    void signIn('email', () => verifyEmailCode('a@b.c', '123456'));
  });
  expect(SyncStorage.getItem('accessToken')).toBe('access-anna');
  expect(hasEntered()).toBe(false);
  jest.clearAllMocks();
}

async function breakOffSignIn(): Promise<void> {
  await beginSignIn();
  // The page is loaded anew, and knows nothing of it.
  completeSignIn();
}

beforeEach(() => {
  SyncStorage.getAllKeys().forEach(SyncStorage.removeItem);
  // As on a device that somebody else has left without signing out.
  SyncStorage.setItem('user_id', 'ben');
  store.set(momentsAtom, [{ id: 'of-ben' } as MomentItem]);
});

test('a user who is quicker than the start is left to it', async () => {
  await beginSignIn();
  await startAccount();
  expect(SyncStorage.getItem('accessToken')).toBe('access-anna');
  expect(router.replace).not.toHaveBeenCalled();
});

test('a sign-in that a reload broke off goes on, and brings the moments', async () => {
  await breakOffSignIn();
  serveApi(server);
  await startAccount();
  expect(store.get(momentsAtom)).toEqual([{ id: 'cloud' }]);
  expect(hasEntered()).toBe(true);
  expect(jest.mocked(router.replace).mock.lastCall).toEqual(['/(tabs)']);

  store.set(momentsAtom, RESET);
  const calls = serveApi(server);
  await startAccount();
  expect(calls).not.toContain(BACKUPS);
});

test('a sign-in that begins while a slow disk is read is not begun twice', async () => {
  const read = disk.store.get;
  let answer = (): void => undefined;
  const isRead = new Promise<void>((resolve) => {
    answer = resolve;
  });
  disk.store.get = (key) => isRead.then(() => read(key));
  const start = startAccount();
  await breakOffSignIn();
  const calls = serveApi(server);
  answer();
  await start;
  disk.store.get = read;
  expect(calls).toEqual([]);
});

test('it opens the app to nobody while the moments do not come', async () => {
  await breakOffSignIn();
  serveApi({ ...server, [BACKUPS]: { status: 503 } });
  await startAccount();
  expect(SyncStorage.getItem('accessToken')).toBeNull();
  expect(hasEntered()).toBe(false);
  expect(toast.error).toHaveBeenCalledTimes(1);
  expect(router.replace).not.toHaveBeenCalledWith('/(tabs)');
});

test('it lets its user in when only the roles do not come', async () => {
  await breakOffSignIn();
  serveApi({ ...server, 'POST /v1/bot/paginate': { status: 503 } });
  await startAccount();
  expect(store.get(momentsAtom)).toEqual([{ id: 'cloud' }]);
  expect(jest.mocked(router.replace).mock.lastCall).toEqual(['/(tabs)']);
});

test('a crash right after the registration does not begin it again', async () => {
  const newcomer = { isSignUp: true, profile: { uid: 'anna' } };
  const VERIFY = 'POST /v1/auth/loginOrSignup/email/verify';
  serveApi({ ...server, [VERIFY]: { headers: tokensOf('anna'), body: newcomer } });
  await signIn('email', () => verifyEmailCode('a@b.c', '123456'));
  expect(jest.mocked(router.replace).mock.lastCall).toEqual(['/register/username']);
  disk.flush();
  endRegistration();
  await new Promise((resolve) => setTimeout(resolve, 5));
  disk.crash();
  readStoredAgain('is_registering');
  expect(store.get(isRegisteringAtom)).toBe(true);

  window.history.replaceState(null, '', '/register/username');
  await startAccount();
  window.history.replaceState(null, '', '/');
  expect(store.get(isRegisteringAtom)).toBe(false);
  expect(jest.mocked(router.replace).mock.lastCall).toEqual(['/(tabs)']);
});

test.each([
  ['a sign-out', false],
  ['a sign-out and the next sign-in', true],
])('%s right before a crash are made up for', async (_, isNextIn) => {
  serveApi(server);
  await signIn('email', () => verifyEmailCode('a@b.c', '123456'));
  disk.flush();
  await logoutSession();
  const bob = { isSignUp: false, profile: { uid: 'bob' } };
  serveApi({
    ...server,
    'POST /v1/auth/loginOrSignup/email/verify': { headers: tokensOf('bob'), body: bob },
    'POST /app_auth_tokens.refresh': { body: tokensOf('bob') },
    'GET /v1/user/profile': { body: { uid: 'bob' } },
  });
  if (isNextIn) await signIn('email', () => verifyEmailCode('b@b.c', '123456'));
  disk.crash();
  expect(SyncStorage.getItem('accessToken')).toBe('access-anna');

  await startAccount();
  expect(SyncStorage.getItem('accessToken')).toBe(isNextIn ? 'access-bob' : null);
  expect(SyncStorage.getItem('user_id')).toBe(isNextIn ? 'bob' : null);
  expect(hasEntered()).toBe(isNextIn);
});

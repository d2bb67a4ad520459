import { router } from 'expo-router';
import { isThisBrowserTabSignedIn } from '@/core/api/tabSession';
import { logger } from '@/core/diagnostics';
import { appEvents, EVENTS } from '@/core/events';
import { queryClient } from '@/core/query';
import {
  atomStore,
  getContacts,
  loginTypeAtom,
  momentsAtom,
  RESET,
  setContacts,
  SyncStorage,
} from '@/core/state';
import { LoginType, type Contact, type MomentItem } from '@/model';
import { testDatabaseSettings } from '@/platform/database/testing';
import { files } from '@/platform/files';
import { toast } from '@/platform/toast';
import { logoutSession } from '@/session';
import {
  createTokenPair,
  mockApi,
  refreshTokensInOtherTab,
  storeSession,
  storeTokensOfNewSession,
} from '@/session/testing';
import { firstNameFromAppleAtom } from '../register/registration';
import { verifySignInCodeOnce } from './verifySignInCodeOnce';
import { verifyEmailCode, type SignInMethod } from './authApi';
import { signIn, type SignInOutcome } from './signIn';
import { cancelSignIn } from './signInAttempt';

jest.mock('expo-router', () => ({ router: { canDismiss: () => false, replace: jest.fn() } }));
jest.mock('@/platform/files', () => ({
  files: {
    documentsDirectory: 'file:///documents/',
    writeText: async () => undefined,
    toFormFile: async () => new Blob(['{}']),
    download: jest.fn(async () => ({ status: 200 })),
    readText: jest.fn(),
    delete: async () => undefined,
  },
}));
jest.spyOn(logger, 'error').mockImplementation();

const VERIFY = 'POST /v1/auth/loginOrSignup/email/verify';
const STORE_FILE = 'POST /storage/upload';
const BACKUPS = 'GET /v1/files/query/paginate';

const createSignInReply = (uid: string) => ({
  headers: createTokenPair(`${uid}-again`),
  body: { isSignUp: false, profile: { uid } },
});
const createServer = (uid: string) => ({
  [VERIFY]: createSignInReply(uid),
  'POST /app_auth_tokens.refresh': { body: createTokenPair(`${uid}-renewed`) },
  'GET /v1/user/profile': { body: { uid } },
  'POST /v1/bot/paginate': {
    body: { bots: [{ id: 's', clientBotId: `${uid}-role`, name: 'Role' }], hasMore: false },
  },
  [BACKUPS]: { body: { files: [] } },
  [STORE_FILE]: { body: { success: true, file: { key: 'k' } } },
});
const signInByMail = () => signIn('email', () => verifyEmailCode('a@b.c', '123456'));
/** Signs in with a code. Like the app's screens, sends each code to the server only once. */
const signInByCode = (code: string, method: SignInMethod = 'email') =>
  signIn(method, () =>
    verifySignInCodeOnce({ sentTo: 'a@b.c', code }, () => verifyEmailCode('a@b.c', code)),
  );

const createMoments = (uid: string) => [{ id: `${uid}-moment` } as MomentItem];
const getIds = (items: { id: string }[]) => items.map(({ id }) => id);

beforeEach(() => {
  SyncStorage.getAllKeys().forEach(SyncStorage.removeItem);
  queryClient.clear();
  storeSession('anna');
  setContacts(() => [{ id: 'anna-role', name: 'Mika' } as Contact]);
  atomStore.set(momentsAtom, createMoments('anna'));
  jest.clearAllMocks();
});

test.each([
  ['while the backup uploads', 'ben', STORE_FILE],
  ['while the data is cleared', 'ben', 'clean-up'],
  ['while the data of the same user is cleared', 'anna', 'clean-up'],
])('a sign-in during a sign-out keeps the new session: %s, as %s', async (_, uid, moment) => {
  let newSignIn: Promise<SignInOutcome> | undefined;
  const beginNewSignIn = () => {
    mockApi(createServer(uid));
    newSignIn = signInByMail();
  };
  mockApi({
    ...createServer('anna'),
    [STORE_FILE]: async () => {
      if (moment === STORE_FILE) beginNewSignIn();
      // Delay the response to the sign-out's upload, so that the new sign-in finishes first.
      await new Promise((resolve) => setTimeout(resolve, 30));
      return createServer('anna')[STORE_FILE]!;
    },
  });
  if (moment === 'clean-up') appEvents.once(EVENTS.LOGOUT, beginNewSignIn);

  await logoutSession();
  await expect(newSignIn).resolves.toBe('signedIn');
  expect(SyncStorage.getItem('user_id')).toBe(uid);
  expect(SyncStorage.getItem('accessToken')).toBe(`access-${uid}-renewed`);
  expect(atomStore.get(loginTypeAtom)).toBe(LoginType.EMAIL);
  expect(getIds(getContacts())).toEqual([`${uid}-role`]);
  expect(getIds(atomStore.get(momentsAtom))).toEqual(uid === 'anna' ? ['anna-moment'] : []);
  expect(jest.mocked(router.replace).mock.lastCall).toEqual(['/(tabs)']);
  expect(SyncStorage.getItem('moments_account_backup:prod:anna')).toContain('anna-moment');
});

test('moments from the cloud are merged with those on the device', async () => {
  const moments = JSON.stringify([{ id: 'cloud-moment', userId: 'former' }]);
  jest.mocked(files.readText).mockResolvedValue(JSON.stringify({ moments, user_id: 'former' }));
  const backup = { url: 'https://x.test/b.json', createdAt: '2000-01-01T00:00:00Z' };
  mockApi({ ...createServer('anna'), [BACKUPS]: { body: { files: [backup] } } });
  await expect(signInByMail()).resolves.toBe('signedIn');
  expect(getIds(atomStore.get(momentsAtom)).sort()).toEqual(['anna-moment', 'cloud-moment']);
  expect(SyncStorage.getItem('moments')).not.toContain('former');
});

const KEEP_ACCOUNT = 'POST /v1/auth/loginAndAbortAccountCancellation';
const deletionPendingServer = {
  [VERIFY]: { status: 403, body: { code: 1004, extra: { abortCancellationToken: 'keep' } } },
  [KEEP_ACCOUNT]: createSignInReply('anna'),
};

test.each([
  ['a code', {}],
  ['a code that also keeps an account from ending', deletionPendingServer],
])(
  '%s works again after the moments could not be restored, and nobody is signed in meanwhile',
  async (proof, answers) => {
    SyncStorage.getAllKeys().forEach(SyncStorage.removeItem);
    atomStore.set(momentsAtom, RESET);
    const moments = JSON.stringify(createMoments('cloud'));
    jest.mocked(files.readText).mockImplementation(async () => JSON.stringify({ moments }));

    mockApi({ ...createServer('anna'), ...answers, [BACKUPS]: { status: 503 } });
    await expect(signInByCode(proof)).rejects.toThrow('恢复失败');
    expect(SyncStorage.getItem('accessToken')).toBeNull();
    expect(SyncStorage.getItem('refreshToken')).toBeNull();
    expect(SyncStorage.getItem('user_id')).toBe('anna');

    const createdAt = '2026-01-01T00:00:00Z';
    const calls = mockApi({
      ...createServer('anna'),
      [VERIFY]: { status: 400 },
      [BACKUPS]: { body: { files: [{ url: 'https://x.test/b.json', createdAt }] } },
    });
    await expect(signInByCode(proof)).resolves.toBe('signedIn');
    expect(calls).not.toContain(VERIFY);
    expect(getIds(atomStore.get(momentsAtom))).toEqual(['cloud-moment']);
    expect(SyncStorage.getItem('accessToken')).toBe('access-anna-renewed');
  },
);

test('if keeping an account fails, the used code works for another attempt', async () => {
  mockApi({ ...createServer('anna'), ...deletionPendingServer, [KEEP_ACCOUNT]: { status: 503 } });
  await expect(signInByCode('kept')).rejects.toThrow('取消账号注销失败，请重试');

  const calls = mockApi({
    ...createServer('anna'),
    ...deletionPendingServer,
    [VERIFY]: { status: 400 },
  });
  await expect(signInByCode('kept')).resolves.toBe('signedIn');
  expect(calls).not.toContain(VERIFY);
});

const JOIN = 'POST /v1/auth/bind/uid2/verify';
const storeJoiningCode = () => {
  const pending = { status: 'pending', code: 'c', sourceUserId: 'old' };
  SyncStorage.setItem('tascal_rebind_migration', JSON.stringify(pending));
};
const newcomer = {
  ...createSignInReply('anna'),
  body: { isSignUp: true, profile: { uid: 'anna' } },
};

test('the accounts are joined only once if the user repeats the sign-in meanwhile', async () => {
  storeJoiningCode();
  let repeatedSignIn: Promise<SignInOutcome> | undefined;
  const calls = mockApi({
    ...createServer('anna'),
    [VERIFY]: newcomer,
    [JOIN]: async () => {
      // Like the real server, accept each code for linking accounts only once.
      if (repeatedSignIn) return { status: 400 };
      cancelSignIn();
      repeatedSignIn = signInByCode('joined', 'mobile_phone_number');
      await new Promise((resolve) => setTimeout(resolve, 30));
      return {};
    },
  });
  await expect(signInByCode('joined', 'mobile_phone_number')).resolves.toBe('cancelled');
  await expect(repeatedSignIn).resolves.toBe('signedIn');
  expect(calls.filter((call) => call === JOIN)).toHaveLength(1);
  expect(jest.mocked(router.replace).mock.lastCall).toEqual(['/(tabs)']);
});

test.each([
  ['the moments could not be restored', { [BACKUPS]: { status: 503 } }],
  [
    'the user went back meanwhile',
    {
      [JOIN]: () => {
        cancelSignIn();
        return {};
      },
    },
  ],
])('a second attempt knows that the accounts are joined, after %s', async (reason, answers) => {
  storeJoiningCode();
  atomStore.set(momentsAtom, RESET);
  const server = { ...createServer('anna'), [VERIFY]: newcomer };
  const firstCalls = mockApi({ ...server, ...answers });
  await expect(signInByCode(reason, 'mobile_phone_number').catch(() => 'failed')).resolves.toMatch(
    /failed|cancelled/,
  );
  expect(firstCalls).toContain(JOIN);

  const calls = mockApi(server);
  await expect(signInByCode(reason, 'mobile_phone_number')).resolves.toBe('signedIn');
  expect(calls).not.toContain(JOIN);
  expect(calls).toContain(BACKUPS);
  expect(getIds(getContacts())).toEqual(['anna-role']);
  expect(jest.mocked(router.replace).mock.lastCall).toEqual(['/(tabs)']);
});

test.each([
  ['signs in another user', () => storeTokensOfNewSession('ben'), 'cancelled'],
  [
    'signs in another user, and the user leaves the page',
    () => {
      storeTokensOfNewSession('ben');
      cancelSignIn();
    },
    'cancelled',
  ],
  ['refreshes the tokens', refreshTokensInOtherTab, 'signedIn'],
])('two accounts are never mixed if another tab %s meanwhile', async (_, act, outcome) => {
  SyncStorage.getAllKeys().forEach(SyncStorage.removeItem);
  storeJoiningCode();
  mockApi({
    ...createServer('anna'),
    [VERIFY]: newcomer,
    [JOIN]: () => {
      act();
      return {};
    },
  });
  await expect(
    signIn('mobile_phone_number', () => verifyEmailCode('a@b.c', '123456')),
  ).resolves.toBe(outcome);
  const isSignedIn = outcome === 'signedIn';
  expect(SyncStorage.getItem('user_id')).toBe(isSignedIn ? 'anna' : null);
  expect(SyncStorage.getItem('accessToken')).toBe(
    isSignedIn ? 'access-anna-renewed' : 'access-ben',
  );
  expect(isThisBrowserTabSignedIn()).toBe(isSignedIn);
});

test('a sign-in is cancelled, not failed, if another tab takes over and a request fails', async () => {
  SyncStorage.getAllKeys().forEach(SyncStorage.removeItem);
  atomStore.set(momentsAtom, RESET);
  const takeOverAndFail = () => {
    storeTokensOfNewSession('ben');
    return { status: 503 };
  };
  mockApi({ ...createServer('anna'), [BACKUPS]: takeOverAndFail });
  await expect(signInByMail()).resolves.toBe('cancelled');
  expect(SyncStorage.getItem('accessToken')).toBe('access-ben');
});

test('an account without a profile adopts local data from before the app had accounts', async () => {
  SyncStorage.setItem('user_id', 'old-1');
  SyncStorage.setItem('profile', JSON.stringify({ id: 'old-1', name: 'Anna' }));
  atomStore.set(momentsAtom, [{ id: 'm', userId: 'old-1' } as MomentItem]);
  const patch = jest.fn(() => ({}));
  mockApi({ ...createServer('new'), 'PATCH /v1/user/profile': patch });
  await expect(signInByMail()).resolves.toBe('signedIn');
  expect(patch).toHaveBeenCalledWith(expect.stringContaining('Anna'), expect.anything());
  expect(atomStore.get(momentsAtom)).toEqual([{ id: 'm', userId: 'new' }]);

  SyncStorage.setItem('profile', JSON.stringify({ id: 'new', name: 'Anna' }));
  mockApi({
    ...createServer('ben'),
    'GET /v1/user/profile': { body: { uid: 'ben', nickname: 'Ben' } },
  });
  await expect(signInByMail()).resolves.toBe('signedIn');
  expect(atomStore.get(momentsAtom)).toEqual([]);
});

test('signing in to an account that is about to be deleted keeps it', async () => {
  const calls = mockApi({
    ...createServer('anna'),
    ...deletionPendingServer,
    [KEEP_ACCOUNT]: (body) =>
      String(body).includes('keep') ? createSignInReply('anna') : { status: 400 },
  });
  await expect(signInByMail()).resolves.toBe('signedIn');
  expect(calls[1]).toContain('Abort');

  mockApi({ [VERIFY]: { status: 403, body: { code: 1004 } } });
  await expect(signInByMail()).rejects.toMatchObject({ response: { status: 403 } });
});

test('the registration suggests the name from the provider', async () => {
  const newcomer = { isSignUp: true, profile: { uid: 'mei' }, givenName: 'Mei' };
  mockApi(createServer('mei'));
  await expect(
    signIn('apple', async () => ({ ...(await verifyEmailCode('a@b.c', '1')), ...newcomer })),
  ).resolves.toBe('signedIn');
  expect(jest.mocked(router.replace).mock.lastCall).toEqual(['/register/username']);
  expect(atomStore.get(firstNameFromAppleAtom)).toBe('Mei');
});

describe('a sign-in that hangs', () => {
  const createReadyServer = (uid: string) => ({
    ...createServer(uid),
    [VERIFY]: createSignInReply(uid),
  });

  /**
   * Begins a sign-in, and delays the response to the given request. Returns a function that sends
   * the response.
   */
  async function beginHangingSignIn(request: string, code: string) {
    let respond = () => undefined as void;
    const isRequested = new Promise<void>((onRequest) => {
      const answers = createReadyServer('anna') as Record<string, object>;
      mockApi({
        ...answers,
        [request]: async () => {
          onRequest();
          await new Promise<void>((resolve) => (respond = resolve));
          return answers[request]!;
        },
      });
    });
    const end = signInByCode(code);
    await isRequested;
    return () => (respond(), end);
  }

  beforeEach(() => {
    SyncStorage.getAllKeys().forEach(SyncStorage.removeItem);
    atomStore.set(momentsAtom, RESET);
  });

  test.each([VERIFY, BACKUPS, 'GET /v1/user/profile', 'POST /v1/bot/paginate'])(
    'is cancelled by the next sign-in, and when the user leaves the page: %s',
    async (request) => {
      const finishFirst = await beginHangingSignIn(request, `first ${request}`);
      mockApi(createReadyServer('ben'));
      await expect(signInByCode(`second ${request}`)).resolves.toBe('signedIn');
      await expect(finishFirst()).resolves.toBe('cancelled');
      expect(SyncStorage.getItem('user_id')).toBe('ben');
      expect(SyncStorage.getItem('accessToken')).toBe('access-ben-renewed');
      expect(getIds(getContacts())).toEqual(['ben-role']);
      expect(jest.mocked(router.replace).mock.calls).toEqual([['/(tabs)']]);

      await logoutSession();
      jest.clearAllMocks();
      const finishThird = await beginHangingSignIn(request, `third ${request}`);
      cancelSignIn();
      await expect(finishThird()).resolves.toBe('cancelled');
      expect(SyncStorage.getItem('accessToken')).toBeNull();
      expect(router.replace).not.toHaveBeenCalled();
      expect(toast.error).not.toHaveBeenCalled();
      // The server would reject the same code a second time, so the app must reuse the first
      // response.
      const calls = mockApi({ ...createReadyServer('anna'), [VERIFY]: { status: 400 } });
      await expect(signInByCode(`third ${request}`)).resolves.toBe('signedIn');
      expect(calls).not.toContain(VERIFY);
      expect(SyncStorage.getItem('user_id')).toBe('anna');
    },
  );
});

test('local data stays on the device if the user leaves before the new account is known', async () => {
  SyncStorage.setItem('user_id', 'old-1');
  SyncStorage.setItem('profile', JSON.stringify({ id: 'old-1', name: 'Anna' }));
  const leaveAndRespond = () => {
    cancelSignIn();
    return { body: { uid: 'ben', nickname: 'Ben' } };
  };
  mockApi({ ...createServer('ben'), 'GET /v1/user/profile': leaveAndRespond });
  await expect(signInByMail()).resolves.toBe('cancelled');
  expect(SyncStorage.getItem('user_id')).toBe('old-1');
  expect(getIds(atomStore.get(momentsAtom))).toEqual(['anna-moment']);
});

test('a cancelled sign-in does not delete the data of the user who signs in next', async () => {
  mockApi(createServer('anna'));
  const annasReply = await verifyEmailCode('a@b.c', '123456');
  SyncStorage.setItem('chat:anna-role', '[{"role":"user","content":"Hi"}]');
  let nextSignIn: Promise<SignInOutcome> | undefined;
  // The first database statement runs shortly before Ben's sign-in deletes Anna's data. At this
  // moment, cancel Ben's sign-in and sign in as Anna.
  testDatabaseSettings.beforeStatement = () => {
    testDatabaseSettings.beforeStatement = null;
    cancelSignIn();
    mockApi(createServer('anna'));
    nextSignIn = signIn('email', async () => annasReply);
  };
  mockApi(createServer('ben'));
  await expect(signInByMail()).resolves.toBe('cancelled');
  await expect(nextSignIn).resolves.toBe('signedIn');
  expect(SyncStorage.getItem('user_id')).toBe('anna');
  expect(getIds(atomStore.get(momentsAtom))).toEqual(['anna-moment']);
});

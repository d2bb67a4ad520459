import { router } from 'expo-router';
import { logger } from '@/core/diagnostics';
import { appEvents, EVENTS } from '@/core/events';
import { queryClient } from '@/core/query';
import {
  getContacts,
  loginTypeAtom,
  momentsAtom,
  RESET,
  setContacts,
  store,
  SyncStorage,
} from '@/core/state';
import { LoginType, type Contact, type MomentItem } from '@/model';
import { files } from '@/platform/files';
import { toast } from '@/platform/toast';
import { logoutSession } from '@/session';
import { serveApi, storeSession, tokensOf } from '@/session/testing';
import { givenNameAtom } from '../register/registration';
import { acceptOnce } from './acceptedCode';
import { verifyEmailCode } from './authApi';
import { signIn } from './signIn';
import { giveUpSignIn } from './signInAttempt';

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
const STORE = 'POST /storage/upload';
const BACKUPS = 'GET /v1/files/query/paginate';

const replyFor = (uid: string) => ({
  headers: tokensOf(`${uid}-again`),
  body: { isSignUp: false, profile: { uid } },
});
const serverOf = (uid: string) => ({
  [VERIFY]: replyFor(uid),
  'POST /app_auth_tokens.refresh': { body: tokensOf(`${uid}-renewed`) },
  'GET /v1/user/profile': { body: { uid } },
  'POST /v1/bot/paginate': {
    body: { bots: [{ id: 's', clientBotId: `${uid}-role`, name: 'Role' }], hasMore: false },
  },
  [BACKUPS]: { body: { files: [] } },
  [STORE]: { body: { success: true, file: { key: 'k' } } },
});
const signInByMail = () => signIn('email', () => verifyEmailCode('a@b.c', '123456'));

const momentsOf = (uid: string) => [{ id: `${uid}-moment` } as MomentItem];
const idsOf = (items: { id: string }[]) => items.map(({ id }) => id);

beforeEach(() => {
  SyncStorage.getAllKeys().forEach(SyncStorage.removeItem);
  queryClient.clear();
  storeSession('anna');
  setContacts(() => [{ id: 'anna-role', name: 'Mika' } as Contact]);
  store.set(momentsAtom, momentsOf('anna'));
  jest.clearAllMocks();
});

test.each([
  ['while the backup uploads', 'ben', STORE],
  ['while the data is cleared', 'ben', 'clean-up'],
  ['while the data is cleared, again', 'anna', 'clean-up'],
])('somebody signs in in the middle of a sign-out, %s: %s', async (_, uid, moment) => {
  let entering: Promise<boolean> | undefined;
  const enter = () => {
    serveApi(serverOf(uid));
    entering = signInByMail();
  };
  serveApi({
    ...serverOf('anna'),
    [STORE]: async () => {
      if (moment === STORE) enter();
      // Long enough for the new session to arrive first.
      await new Promise((resolve) => setTimeout(resolve, 30));
      return serverOf('anna')[STORE]!;
    },
  });
  if (moment === 'clean-up') appEvents.once(EVENTS.LOGOUT, enter);

  await logoutSession();
  await expect(entering).resolves.toBe(true);
  expect(SyncStorage.getItem('user_id')).toBe(uid);
  expect(SyncStorage.getItem('accessToken')).toBe(`access-${uid}-renewed`);
  expect(store.get(loginTypeAtom)).toBe(LoginType.EMAIL);
  expect(idsOf(getContacts())).toEqual([`${uid}-role`]);
  expect(idsOf(store.get(momentsAtom))).toEqual(uid === 'anna' ? ['anna-moment'] : []);
  expect(jest.mocked(router.replace).mock.lastCall).toEqual(['/(tabs)']);
  expect(SyncStorage.getItem('moments_account_backup:prod:anna')).toContain('anna-moment');
});

test('moments that another device has put into the cloud join those on this one', async () => {
  const moments = JSON.stringify([{ id: 'cloud-moment', userId: 'former' }]);
  jest.mocked(files.readText).mockResolvedValue(JSON.stringify({ moments, user_id: 'former' }));
  const backup = { url: 'https://x.test/b.json', createdAt: '2000-01-01T00:00:00Z' };
  serveApi({ ...serverOf('anna'), [BACKUPS]: { body: { files: [backup] } } });
  await expect(signInByMail()).resolves.toBe(true);
  expect(idsOf(store.get(momentsAtom)).sort()).toEqual(['anna-moment', 'cloud-moment']);
  expect(SyncStorage.getItem('moments')).not.toContain('former');
});

const ABORT = 'POST /v1/auth/loginAndAbortAccountCancellation';
const ending = {
  [VERIFY]: { status: 403, body: { code: 1004, extra: { abortCancellationToken: 'keep' } } },
  [ABORT]: replyFor('anna'),
};

test.each([
  ['a code', {}],
  ['a code that also keeps an account from ending', ending],
])(
  '%s goes on after the moments did not come, and a restart signs nobody in',
  async (proof, answers) => {
    SyncStorage.getAllKeys().forEach(SyncStorage.removeItem);
    store.set(momentsAtom, RESET);
    const moments = JSON.stringify(momentsOf('cloud'));
    jest.mocked(files.readText).mockImplementation(async () => JSON.stringify({ moments }));
    const signInByCode = () =>
      signIn('email', () => acceptOnce(proof, () => verifyEmailCode('a@b.c', '123456')));

    serveApi({ ...serverOf('anna'), ...answers, [BACKUPS]: { status: 503 } });
    await expect(signInByCode()).rejects.toThrow('恢复失败');
    expect(SyncStorage.getItem('accessToken')).toBeNull();
    expect(SyncStorage.getItem('refreshToken')).toBeNull();
    expect(SyncStorage.getItem('user_id')).toBe('anna');

    const createdAt = '2026-01-01T00:00:00Z';
    const calls = serveApi({
      ...serverOf('anna'),
      [VERIFY]: { status: 400 },
      [BACKUPS]: { body: { files: [{ url: 'https://x.test/b.json', createdAt }] } },
    });
    await expect(signInByCode()).resolves.toBe(true);
    expect(calls).not.toContain(VERIFY);
    expect(idsOf(store.get(momentsAtom))).toEqual(['cloud-moment']);
    expect(SyncStorage.getItem('accessToken')).toBe('access-anna-renewed');
  },
);

test('a withdrawal that fails is tried again without the code, which is used up', async () => {
  const signInByCode = () =>
    signIn('email', () => acceptOnce('kept', () => verifyEmailCode('a@b.c', '123456')));
  serveApi({ ...serverOf('anna'), ...ending, [ABORT]: { status: 503 } });
  await expect(signInByCode()).rejects.toThrow('取消账号注销失败，请重试');

  const calls = serveApi({ ...serverOf('anna'), ...ending, [VERIFY]: { status: 400 } });
  await expect(signInByCode()).resolves.toBe(true);
  expect(calls).not.toContain(VERIFY);
});

test('accounts that were joined stay so when the moments come only at the second try', async () => {
  const pending = { status: 'pending', code: 'c', sourceUserId: 'old' };
  SyncStorage.setItem('tascal_rebind_migration', JSON.stringify(pending));
  store.set(momentsAtom, RESET);
  const newcomer = { ...replyFor('anna'), body: { isSignUp: true, profile: { uid: 'anna' } } };
  const signInByCode = () =>
    signIn('mobile_phone_number', () =>
      acceptOnce('joined', () => verifyEmailCode('a@b.c', '123456')),
    );
  const server = { ...serverOf('anna'), [VERIFY]: newcomer };
  serveApi({ ...server, [BACKUPS]: { status: 503 } });
  await expect(signInByCode()).rejects.toThrow('恢复失败');

  const calls = serveApi(server);
  await expect(signInByCode()).resolves.toBe(true);
  expect(calls).toContain(BACKUPS);
  expect(idsOf(getContacts())).toEqual(['anna-role']);
  expect(jest.mocked(router.replace).mock.lastCall).toEqual(['/(tabs)']);
});

test('an account without a profile takes over what the device holds from before accounts', async () => {
  SyncStorage.setItem('user_id', 'old-1');
  SyncStorage.setItem('profile', JSON.stringify({ id: 'old-1', name: 'Anna' }));
  store.set(momentsAtom, [{ id: 'm', userId: 'old-1' } as MomentItem]);
  const patch = jest.fn(() => ({}));
  serveApi({ ...serverOf('new'), 'PATCH /v1/user/profile': patch });
  await expect(signInByMail()).resolves.toBe(true);
  expect(patch).toHaveBeenCalledWith(expect.stringContaining('Anna'), expect.anything());
  expect(store.get(momentsAtom)).toEqual([{ id: 'm', userId: 'new' }]);

  SyncStorage.setItem('profile', JSON.stringify({ id: 'new', name: 'Anna' }));
  serveApi({
    ...serverOf('ben'),
    'GET /v1/user/profile': { body: { uid: 'ben', nickname: 'Ben' } },
  });
  await expect(signInByMail()).resolves.toBe(true);
  expect(store.get(momentsAtom)).toEqual([]);
});

test('whoever signs in to an account that is about to end keeps it', async () => {
  const calls = serveApi({
    ...serverOf('anna'),
    ...ending,
    [ABORT]: (body) => (String(body).includes('keep') ? replyFor('anna') : { status: 400 }),
  });
  await expect(signInByMail()).resolves.toBe(true);
  expect(calls[1]).toContain('Abort');

  serveApi({ [VERIFY]: { status: 403, body: { code: 1004 } } });
  await expect(signInByMail()).rejects.toMatchObject({ response: { status: 403 } });
});

test('the name that a provider gives waits for the first question to a new user', async () => {
  const newcomer = { isSignUp: true, profile: { uid: 'mei' }, givenName: 'Mei' };
  serveApi(serverOf('mei'));
  await expect(
    signIn('apple', async () => ({ ...(await verifyEmailCode('a@b.c', '1')), ...newcomer })),
  ).resolves.toBe(true);
  expect(jest.mocked(router.replace).mock.lastCall).toEqual(['/register/username']);
  expect(store.get(givenNameAtom)).toBe('Mei');
});

describe('a sign-in that hangs', () => {
  const ready = (uid: string) => ({ ...serverOf(uid), [VERIFY]: replyFor(uid) });
  const signInByCode = (code: string) =>
    signIn('email', () => acceptOnce(code, () => verifyEmailCode('a@b.c', code)));

  /** Begins one that waits at the named request, and answers what lets it go on. */
  async function hang(request: string, code: string) {
    let goOn = () => undefined as void;
    const isAsked = new Promise<void>((asked) => {
      const answers = ready('anna') as Record<string, object>;
      serveApi({
        ...answers,
        [request]: async () => {
          asked();
          await new Promise<void>((resolve) => (goOn = resolve));
          return answers[request]!;
        },
      });
    });
    const end = signInByCode(code);
    await isAsked;
    return () => (goOn(), end);
  }

  beforeEach(() => {
    SyncStorage.getAllKeys().forEach(SyncStorage.removeItem);
    store.set(momentsAtom, RESET);
  });

  test.each([VERIFY, BACKUPS, 'GET /v1/user/profile', 'POST /v1/bot/paginate'])(
    'gives way to the next one, and to nobody after its user has gone back: %s',
    async (request) => {
      const endFirst = await hang(request, `first ${request}`);
      serveApi(ready('ben'));
      await expect(signInByCode(`second ${request}`)).resolves.toBe(true);
      await expect(endFirst()).resolves.toBe(false);
      expect(SyncStorage.getItem('user_id')).toBe('ben');
      expect(SyncStorage.getItem('accessToken')).toBe('access-ben-renewed');
      expect(idsOf(getContacts())).toEqual(['ben-role']);
      expect(jest.mocked(router.replace).mock.calls).toEqual([['/(tabs)']]);

      await logoutSession();
      jest.clearAllMocks();
      const endThird = await hang(request, `third ${request}`);
      giveUpSignIn();
      await expect(endThird()).resolves.toBe(false);
      expect(SyncStorage.getItem('accessToken')).toBeNull();
      expect(router.replace).not.toHaveBeenCalled();
      expect(toast.error).not.toHaveBeenCalled();
      // The code has served, and still leads in.
      const calls = serveApi({ ...ready('anna'), [VERIFY]: { status: 400 } });
      await expect(signInByCode(`third ${request}`)).resolves.toBe(true);
      expect(calls).not.toContain(VERIFY);
      expect(SyncStorage.getItem('user_id')).toBe('anna');
    },
  );
});

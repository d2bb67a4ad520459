import { router } from 'expo-router';
import { logger } from '@/core/diagnostics';
import { appEvents, EVENTS } from '@/core/events';
import { queryClient } from '@/core/query';
import {
  getContacts,
  loginTypeAtom,
  momentsAtom,
  setContacts,
  store,
  SyncStorage,
} from '@/core/state';
import { LoginType, type Contact, type MomentItem } from '@/model';
import { files } from '@/platform/files';
import { logoutSession } from '@/session';
import { serveApi, storeSession, tokensOf } from '@/session/testing';
import { verifyEmailCode } from './authApi';
import { signIn } from './signIn';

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

test.each([
  ['newer than those on the device', '2999-01-01T00:00:00Z', 'cloud-moment'],
  ['older than those on the device', '2000-01-01T00:00:00Z', 'anna-moment'],
])('moments come back from the cloud when they are %s', async (_, createdAt, expected) => {
  const moments = JSON.stringify([{ id: 'cloud-moment', userId: 'former' }]);
  jest.mocked(files.readText).mockResolvedValue(JSON.stringify({ moments, user_id: 'former' }));
  serveApi({
    ...serverOf('anna'),
    [BACKUPS]: { body: { files: [{ url: 'https://x.test/b.json', createdAt }] } },
  });
  await expect(signInByMail()).resolves.toBe(true);
  expect(idsOf(store.get(momentsAtom))).toEqual([expected]);
  expect(SyncStorage.getItem('moments')).not.toContain('former');
});

test('whoever signs in to an account that is about to end keeps it', async () => {
  const refusal = { code: 1004, extra: { abortCancellationToken: 'keep' } };
  const calls = serveApi({
    ...serverOf('anna'),
    [VERIFY]: { status: 403, body: refusal },
    'POST /v1/auth/loginAndAbortAccountCancellation': (body) =>
      String(body).includes('keep') ? replyFor('anna') : { status: 400 },
  });
  await expect(signInByMail()).resolves.toBe(true);
  expect(calls[1]).toContain('Abort');

  serveApi({ [VERIFY]: { status: 403, body: { code: 1004 } } });
  await expect(signInByMail()).rejects.toMatchObject({ response: { status: 403 } });
});

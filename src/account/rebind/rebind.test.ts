import { router } from 'expo-router';
import { logger } from '@/core/diagnostics';
import { abortAllRunningTasksOfSession } from '@/core/events';
import { i18n } from '@/core/i18n';
import { atomStore, getContacts, momentsAtom, setContacts, SyncStorage } from '@/core/state';
import { LoginType, type Contact, type MomentItem } from '@/model';
import { files } from '@/platform/files';
import { toast } from '@/platform/toast';
import { isContactMemorySyncPaused } from '@/roles/memorySync/memorySyncPause';
import { createTokenPair, mockApi, storeSession } from '@/session/testing';
import { moveAccountFromTascal } from './moveAccountFromTascal';
import { SignInTokens } from '../auth/signInTokens';
import { linkSiblingAppAccountOncePerSignIn } from './linkSiblingAppAccount';
import {
  getTascalRebindMigrationState,
  prepareTascalRebindMigration,
  verifyPendingTascalRebindMigration,
} from './rebindState';
import { shouldPrepareTascalRebind, TASCAL_REBIND_CUTOFF } from './shouldPrepareTascalRebind';

jest.mock('expo-router', () => ({ router: { canDismiss: () => false, replace: jest.fn() } }));
jest.mock('@/platform/files', () => ({
  files: {
    documentsDirectory: 'file:///documents/',
    download: jest.fn(async () => ({ status: 200 })),
    readText: jest.fn(),
    delete: async () => undefined,
  },
}));
jest.spyOn(logger, 'error').mockImplementation();

const { APPLE, EMAIL, GOOGLE, PHONE } = LoginType;
const OLD_ACCOUNT_TIME = 1_700_000_000;
const BIND_REQUEST = 'POST /v1/auth/bind/uid2';
const PROFILE = 'GET /v1/user/profile';

beforeEach(() => {
  SyncStorage.getAllKeys().forEach(SyncStorage.removeItem);
  storeSession('anna');
  jest.clearAllMocks();
});

test.each([
  ['an old account with its creation time in seconds', OLD_ACCOUNT_TIME, '', APPLE, true],
  [
    'an old account with its creation time as text',
    '2026-07-10T11:29:59+08:00',
    undefined,
    PHONE,
    true,
  ],
  ['an account created at the cutoff', TASCAL_REBIND_CUTOFF, '', APPLE, false],
  ['an account of unknown age', 'long ago', '', APPLE, false],
  ['an account that is joined already', OLD_ACCOUNT_TIME, 'tasha', APPLE, false],
  ['an account that signs in with Google', OLD_ACCOUNT_TIME, '', GOOGLE, false],
  ['an account that signs in by e-mail', OLD_ACCOUNT_TIME, '', EMAIL, false],
])('decides whether to join %s', (_, createdAt, uid2, loginType, expected) => {
  expect(shouldPrepareTascalRebind(createdAt, uid2, loginType)).toBe(expected);
});

test('a failed attempt to join is not repeated, and its record is removed once the accounts are joined', async () => {
  mockApi({
    [`${BIND_REQUEST}/code`]: { body: { code: 'c' } },
    [`${BIND_REQUEST}/verify`]: { status: 400 },
  });
  const prepare = (uid2 = '') =>
    prepareTascalRebindMigration('anna', OLD_ACCOUNT_TIME, uid2, APPLE);
  const pending = { status: 'pending', code: 'c', sourceUserId: 'anna' };
  await expect(prepare()).resolves.toEqual(pending);
  expect(isContactMemorySyncPaused()).toBe(true);

  await expect(verifyPendingTascalRebindMigration()).rejects.toThrow();
  expect(getTascalRebindMigrationState()).toBeNull();
  await expect(prepare()).resolves.toBeNull();
  expect(isContactMemorySyncPaused()).toBe(false);

  await prepare('tasha');
  expect(SyncStorage.getItem('tascal_rebind_migration')).toBeNull();
});

test.each([
  ['the connection was lost', { status: 0 }, true],
  ['the server refused the code', { status: 400 }, false],
])(
  'the code is sent again only if the server has not responded: %s',
  async (_, firstResponse, isLinked) => {
    const pending = { status: 'pending', code: 'c', sourceUserId: 'anna' };
    SyncStorage.setItem('tascal_rebind_migration', JSON.stringify(pending));
    const signIn = {
      isSignUp: false,
      profile: { uid: 'anna' },
      tokens: SignInTokens.createStored(),
    };
    mockApi({ [`${BIND_REQUEST}/verify`]: firstResponse });
    await expect(linkSiblingAppAccountOncePerSignIn('apple', signIn)).resolves.toBe(false);
    mockApi();
    await expect(linkSiblingAppAccountOncePerSignIn('apple', signIn)).resolves.toBe(isLinked);
  },
);

test('the upload of memories resumes if no code can be created', async () => {
  mockApi({ [`${BIND_REQUEST}/code`]: { status: 503 } });
  await expect(prepareTascalRebindMigration('anna', OLD_ACCOUNT_TIME, '', PHONE)).rejects.toThrow();
  expect(isContactMemorySyncPaused()).toBe(false);
});

describe('a move from the sibling app', () => {
  const getIds = (items: { id: string }[]) => items.map(({ id }) => id);
  const backup = { url: 'https://x.test/b', createdAt: '2026-01-01T00:00:00Z' };
  const server = {
    [`${BIND_REQUEST}/verify`]: { body: {} },
    'POST /app_auth_tokens.refresh': { body: createTokenPair('anna-renewed') },
    [PROFILE]: { body: { uid: 'anna' } },
    'POST /v1/bot/paginate': {
      body: { bots: [{ id: 's', clientBotId: 'new-role', name: 'Role' }], hasMore: false },
    },
    'GET /v1/files/query/paginate': { body: { files: [backup] } },
  };

  beforeEach(() => {
    setContacts(() => [{ id: 'old-role', name: 'Mika' } as Contact]);
    atomStore.set(momentsAtom, [{ id: 'old-moment' } as MomentItem]);
  });

  test('replaces the roles and moments on the device', async () => {
    mockApi(server);
    jest.mocked(files.readText).mockResolvedValue(JSON.stringify({ moments: '[{"id":"new"}]' }));
    await moveAccountFromTascal('c');
    expect(getIds(atomStore.get(momentsAtom))).toEqual(['new']);
    expect(SyncStorage.getItem('moments')).toBe('[{"id":"new"}]');
    expect(getIds(getContacts())).toEqual(['new-role']);
    expect(toast.success).toHaveBeenLastCalledWith(i18n.t('迁移成功'), expect.anything());
    expect(router.replace).toHaveBeenCalledWith('/(tabs)');
  });

  test('shows no success if the new roles cannot be loaded', async () => {
    mockApi({ ...server, 'POST /v1/bot/paginate': { status: 503 } });
    jest.mocked(files.readText).mockResolvedValue(JSON.stringify({ moments: '[{"id":"new"}]' }));
    await moveAccountFromTascal('c');
    expect(getIds(atomStore.get(momentsAtom))).toEqual(['new']);
    expect(toast.success).not.toHaveBeenCalledWith(i18n.t('迁移成功'), expect.anything());
    expect(router.replace).not.toHaveBeenCalled();
  });

  test.each([
    ['was lost', { status: 0 }],
    ['to an earlier attempt was lost', { status: 400 }],
  ])('continues if the accounts are joined, but the response %s', async (_, response) => {
    mockApi({
      ...server,
      [`${BIND_REQUEST}/verify`]: response,
      [PROFILE]: { body: { uid: 'anna', uid2: 'tasha' } },
    });
    jest.mocked(files.readText).mockResolvedValue(JSON.stringify({ moments: '[{"id":"new"}]' }));
    await moveAccountFromTascal('c');
    expect(getIds(getContacts())).toEqual(['new-role']);
    expect(toast.error).not.toHaveBeenCalled();
  });

  test('loads no profile if the user signs out before the accounts are joined', async () => {
    const signOut = async () => {
      abortAllRunningTasksOfSession();
      return { body: {} };
    };
    const calls = mockApi({ ...server, [`${BIND_REQUEST}/verify`]: signOut });
    await moveAccountFromTascal('c');
    expect(calls).not.toContain(PROFILE);
    expect(toast.error).not.toHaveBeenCalled();
  });

  test('changes nothing if another user signs in while the profile is loaded again', async () => {
    const signInAsBen = () => {
      SyncStorage.setItem('user_id', 'ben');
      return { body: { uid: 'ben' } };
    };
    mockApi({ ...server, [PROFILE]: signInAsBen });
    jest.mocked(files.readText).mockResolvedValue(JSON.stringify({ moments: '[]' }));
    await moveAccountFromTascal('c');
    expect(getIds(atomStore.get(momentsAtom))).toEqual(['old-moment']);
    expect(getIds(getContacts())).toEqual(['old-role']);
  });

  test.each([
    ['is corrupt', async () => '{"moments":', 1],
    [
      'arrives after another user has signed in',
      async () => {
        SyncStorage.setItem('user_id', 'ben');
        return JSON.stringify({ moments: '[]' });
      },
      0,
    ],
  ])('changes nothing if the backup %s', async (_, readText, errorCount) => {
    mockApi(server);
    jest.mocked(files.readText).mockImplementation(readText);
    await moveAccountFromTascal('c');
    expect(getIds(atomStore.get(momentsAtom))).toEqual(['old-moment']);
    expect(getIds(getContacts())).toEqual(['old-role']);
    expect(toast.error).toHaveBeenCalledTimes(errorCount);
    expect(router.replace).not.toHaveBeenCalled();
  });
});

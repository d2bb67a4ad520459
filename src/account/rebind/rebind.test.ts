import { router } from 'expo-router';
import { logger } from '@/core/diagnostics';
import { getContacts, momentsAtom, setContacts, store, SyncStorage } from '@/core/state';
import { LoginType, type Contact, type MomentItem } from '@/model';
import { files } from '@/platform/files';
import { toast } from '@/platform/toast';
import { isContactMemorySyncPaused } from '@/roles/memorySync/pause';
import { serveApi, storeSession, tokensOf } from '@/session/testing';
import { moveAccount } from './moveAccount';
import {
  getTascalRebindMigrationState,
  prepareTascalRebindMigration,
  shouldPrepareTascalRebind,
  TASCAL_REBIND_CUTOFF,
  verifyPendingTascalRebindMigration,
} from './rebindState';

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
const OLD = 1_700_000_000;
const BIND = 'POST /v1/auth/bind/uid2';

beforeEach(() => {
  SyncStorage.getAllKeys().forEach(SyncStorage.removeItem);
  storeSession('anna');
  jest.clearAllMocks();
});

test.each([
  ['an old account, in seconds', OLD, '', APPLE, true],
  ['an old account, in words', '2026-07-10T11:29:59+08:00', undefined, PHONE, true],
  ['an account of the very moment', TASCAL_REBIND_CUTOFF, '', APPLE, false],
  ['an account of unknown age', 'long ago', '', APPLE, false],
  ['a joined account', OLD, 'tasha', APPLE, false],
  ['a sign-in by Google', OLD, '', GOOGLE, false],
  ['a sign-in that never asks for the code', OLD, '', EMAIL, false],
])('%s', (_, createdAt, uid2, loginType, expected) => {
  expect(shouldPrepareTascalRebind(createdAt, uid2, loginType)).toBe(expected);
});

test('a join that fails is not tried again, and one that was made is forgotten', async () => {
  serveApi({ [`${BIND}/code`]: { body: { code: 'c' } }, [`${BIND}/verify`]: { status: 400 } });
  const prepare = (uid2 = '') => prepareTascalRebindMigration('anna', OLD, uid2, APPLE);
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

test('the memories go on when no code can be had', async () => {
  serveApi({ [`${BIND}/code`]: { status: 503 } });
  await expect(prepareTascalRebindMigration('anna', OLD, '', PHONE)).rejects.toThrow();
  expect(isContactMemorySyncPaused()).toBe(false);
});

describe('a move from the sibling app', () => {
  const reload = async () => ({ id: 'anna', name: '', status: '' });
  const idsOf = (items: { id: string }[]) => items.map(({ id }) => id);
  const backup = { url: 'https://x.test/b', createdAt: '2026-01-01T00:00:00Z' };
  const server = {
    [`${BIND}/verify`]: { body: {} },
    'POST /app_auth_tokens.refresh': { body: tokensOf('anna-renewed') },
    'GET /v1/user/profile': { body: { uid: 'anna' } },
    'POST /v1/bot/paginate': {
      body: { bots: [{ id: 's', clientBotId: 'new-role', name: 'Role' }], hasMore: false },
    },
    'GET /v1/files/query/paginate': { body: { files: [backup] } },
  };

  beforeEach(() => {
    setContacts(() => [{ id: 'old-role', name: 'Mika' } as Contact]);
    store.set(momentsAtom, [{ id: 'old-moment' } as MomentItem]);
  });

  test('puts its roles and moments in the place of those that are here', async () => {
    serveApi(server);
    jest.mocked(files.readText).mockResolvedValue(JSON.stringify({ moments: '[{"id":"new"}]' }));
    await moveAccount('c', reload);
    expect(idsOf(store.get(momentsAtom))).toEqual(['new']);
    expect(SyncStorage.getItem('moments')).toBe('[{"id":"new"}]');
    expect(idsOf(getContacts())).toEqual(['new-role']);
    expect(router.replace).toHaveBeenCalledWith('/(tabs)');
  });

  test.each([
    ['is damaged', async () => '{"moments":'],
    [
      'arrives when somebody else has signed in',
      async () => {
        SyncStorage.setItem('user_id', 'ben');
        return JSON.stringify({ moments: '[]' });
      },
    ],
  ])('leaves everything as it was when the backup %s', async (_, readText) => {
    serveApi(server);
    jest.mocked(files.readText).mockImplementation(readText);
    await moveAccount('c', reload);
    expect(idsOf(store.get(momentsAtom))).toEqual(['old-moment']);
    expect(idsOf(getContacts())).toEqual(['old-role']);
    expect(toast.error).toHaveBeenCalledTimes(1);
    expect(router.replace).not.toHaveBeenCalled();
  });
});

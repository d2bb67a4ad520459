import type { AxiosProgressEvent } from 'axios';
import { router } from 'expo-router';
import { apiClient, onSessionExpired } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { appEvents, EVENTS, getSessionSignal } from '@/core/events';
import {
  colorSchemePreferenceAtom,
  contactsAtom,
  getGroups,
  groupsAtom,
  loginTypeAtom,
  momentsAtom,
  store,
  SyncStorage,
} from '@/core/state';
import { LoginType, type ChatGroup, type Contact, type MomentItem } from '@/model';
import { files } from '@/platform/files';
import { toast } from '@/platform/toast';
import { MessageRepository } from '@/store';
import { startFreshDatabase } from '@/store/db/testing';
import { noteOwner, restoreUnsentMessages } from '@/store/sync/unsentMessages';
import { clearSessionData, endWithSession, logoutSession, signOutStepAtom } from '..';
import { serveApi, storeSession, tokensOf } from '../testing';

jest.mock('expo-router', () => ({
  router: { canDismiss: () => false, dismissAll: jest.fn(), replace: jest.fn() },
}));
jest.mock('@/platform/files', () => ({
  files: {
    documentsDirectory: 'file:///documents/',
    writeText: jest.fn(async () => undefined),
    toFormFile: async () => new Blob(['{}']),
  },
}));

jest.spyOn(logger, 'error').mockImplementation();
jest.spyOn(logger, 'log').mockImplementation();

const CHAT = 'mika';
const REGISTER = 'POST /v1/files/manage/upload';
const STORE = 'POST /storage/upload';
const stored = { body: { success: true, file: { key: 'k', size: null } } };
const renewed = {
  'POST /app_auth_tokens.refresh': { body: tokensOf('anna') },
  'GET /v1/files/query/paginate': { body: { files: [] } },
};

const read = (...keys: string[]) => keys.map((key) => SyncStorage.getItem(key));

beforeEach(async () => {
  jest.clearAllMocks();
  SyncStorage.getAllKeys().forEach(SyncStorage.removeItem);
  await startFreshDatabase();
  storeSession('anna');
  store.set(contactsAtom, [{ id: CHAT, name: 'Mika' } as Contact]);
  store.set(momentsAtom, [{ id: 'm1' } as MomentItem]);
  store.set(groupsAtom, [{ id: 'g1' } as ChatGroup]);
  store.set(loginTypeAtom, LoginType.EMAIL);
  SyncStorage.setItem(`chat:${CHAT}`, '[]');
  SyncStorage.setItem('global_migration_state', '{}');
  await MessageRepository.insert(CHAT, {
    id: '1',
    role: 'user',
    content: 'hi',
    createdAt: 1,
  });
});

test('each part of the session ends before what it works with is gone', async () => {
  const seen: string[] = [];
  const session = getSessionSignal();
  const look = (step: string) => () => {
    const left = [
      !session.aborted && 'session',
      SyncStorage.getItem('user_id') && 'keys',
      store.get(contactsAtom).length > 0 && 'contacts',
      getGroups().length > 0 && 'groups',
      SyncStorage.getItem(`chat:${CHAT}`) && 'history',
      SyncStorage.getItem('accessToken') && 'tokens',
    ];
    seen.push([step, ...left.filter(Boolean)].join(' '));
  };
  endWithSession({
    forgetBubbleStyles: look('bubble styles'),
    stopBackgroundMessages: look('background messages'),
    cancelBlockedFlows: look('blocked flows'),
    endGroupRounds: look('group rounds'),
    forgetDraftPicture: () => undefined,
    forgetLastPost: () => undefined,
    forgetGiftOrders: () => undefined,
    forgetCalls: () => undefined,
  });
  let messagesAtLogout: Promise<number> | undefined;
  appEvents.once(EVENTS.LOGOUT, () => {
    look('logout')();
    messagesAtLogout = MessageRepository.getCount(CHAT);
  });
  serveApi({ ...renewed, [STORE]: stored });
  await logoutSession();

  expect(seen).toEqual([
    'bubble styles history tokens',
    'background messages tokens',
    'blocked flows tokens',
    'group rounds tokens',
    'logout tokens',
  ]);
  await expect(messagesAtLogout).resolves.toBe(1);
  await startFreshDatabase();
  await expect(MessageRepository.getCount(CHAT)).resolves.toBe(0);
  expect(read('accessToken', 'refreshToken', 'global_migration_state')).toEqual([null, null, null]);
});

test('the device keeps its own settings, the way to sign in and a copy of the moments', async () => {
  SyncStorage.setItem('language', 'ja');
  SyncStorage.setItem('hot_update_crash_records', '{}');
  store.set(colorSchemePreferenceAtom, 'dark');
  serveApi({ ...renewed, [STORE]: stored });
  await logoutSession({ loginType: LoginType.GOOGLE });
  expect(
    read(
      'language',
      'hot_update_crash_records',
      'color_scheme_preference',
      'login_type',
      'moments',
    ),
  ).toEqual(['ja', '{}', '"dark"', '"google"', null]);
  expect(SyncStorage.getItem('moments_account_backup:prod:anna')).toContain('m1');
});

test('two sign-outs at once are one', async () => {
  const calls = serveApi({ ...renewed, [STORE]: stored });
  await Promise.all([logoutSession(), logoutSession()]);
  expect(calls.filter((call) => call === REGISTER)).toHaveLength(1);
  expect(jest.mocked(router.replace).mock.calls).toEqual([['/setting/sign-in']]);
  expect(toast.success).toHaveBeenCalledWith('Backup complete', { id: 'backup' });
});

test.each([
  ['the storage refuses the file', { [STORE]: { body: { success: false } } }],
  ['the account does not take it', { [STORE]: stored, [REGISTER]: { status: 500 } }],
  ['there is no network', { [STORE]: { status: 0 } }],
])('a backup that fails is said to have failed, and stops nobody: %s', async (_, answers) => {
  serveApi({ ...renewed, ...answers });
  await logoutSession();
  expect(toast.error).toHaveBeenCalledWith('Backup failed', { id: 'backup' });
  expect(toast.success).not.toHaveBeenCalled();
  expect(read('user_id', 'accessToken')).toEqual([null, null]);
  expect(router.replace).toHaveBeenCalledWith('/setting/sign-in');
});

test('a sign-out takes away what says "loading", but not why the session has expired', async () => {
  serveApi(renewed);
  await logoutSession();
  expect(toast.dismiss).toHaveBeenCalledTimes(1);

  storeSession('anna');
  const isOver = new Promise<void>((resolve) =>
    onSessionExpired(() => logoutSession().then(resolve)),
  );
  serveApi({ 'POST /app_auth_tokens.refresh': { status: 401 } });
  await expect(apiClient.refresh()).rejects.toBeDefined();
  await isOver;
  expect(read('accessToken')).toEqual([null]);
  expect(toast.dismiss).toHaveBeenCalledTimes(1);
});

test('tokens that change during the backup belong to a newer session, which is left alone', async () => {
  serveApi({
    ...renewed,
    [STORE]: () => {
      SyncStorage.setItem('accessToken', 'access-ben');
      return stored;
    },
  });
  await logoutSession();
  expect(read('accessToken', 'user_id', 'login_type')).toEqual(['access-ben', 'anna', '"email"']);
  expect(store.get(contactsAtom)).toHaveLength(1);
  expect(router.replace).not.toHaveBeenCalled();
  expect(store.get(signOutStepAtom)).toBeNull();
});

test('tokens that come during the clean-up stay, also when it fails', async () => {
  serveApi(renewed);
  for (const fails of [false, true]) {
    storeSession('anna');
    appEvents.once(EVENTS.LOGOUT, () => {
      SyncStorage.setItem('accessToken', 'access-ben');
      if (fails) throw new Error('broken listener');
    });
    await logoutSession();
    expect(read('accessToken')).toEqual(['access-ben']);
    expect(router.replace).not.toHaveBeenCalled();
  }
});

describe('a line on which nothing arrives', () => {
  const never = () => new Promise<never>(() => undefined);
  beforeEach(() => jest.useFakeTimers());
  afterEach(() => jest.useRealTimers());

  test.each([
    ['renewal', { 'POST /app_auth_tokens.refresh': never }],
    ['backup', { ...renewed, [STORE]: never }],
  ])('holds the sign-out up for ten seconds, and the user sees why: %s', async (_, answers) => {
    serveApi(answers);
    const end = logoutSession();
    await jest.advanceTimersByTimeAsync(9_000);
    expect(store.get(signOutStepAtom)).toBe('backingUp');
    expect(read('user_id')).toEqual(['anna']);
    await jest.advanceTimersByTimeAsync(2_000);
    await end;
    expect(toast.error).toHaveBeenCalledWith('Backup failed', { id: 'backup' });
    expect(read('user_id', 'accessToken')).toEqual([null, null]);
    expect(store.get(signOutStepAtom)).toBeNull();
  });

  test('is waited for as long as an upload goes on', async () => {
    serveApi({
      ...renewed,
      [STORE]: async (_, { onUploadProgress }) => {
        for (let part = 0; part < 10; part += 1) {
          await new Promise((resolve) => setTimeout(resolve, 8_000));
          onUploadProgress?.({} as AxiosProgressEvent);
        }
        return stored;
      },
    });
    const end = logoutSession();
    await jest.advanceTimersByTimeAsync(81_000);
    await end;
    expect(toast.success).toHaveBeenCalledWith('Backup complete', { id: 'backup' });
  });
});

test('a sign-out uploads only moments that the cloud lacks', async () => {
  const BACKUP = 'moments_account_backup:prod:anna';
  const signOutWith = async (moments: string | null) => {
    storeSession('anna');
    if (moments) SyncStorage.setItem('moments', moments);
    const calls = serveApi({ ...renewed, [STORE]: stored });
    await logoutSession();
    expect(read('user_id', 'moments')).toEqual([null, null]);
    return calls.includes(REGISTER);
  };
  SyncStorage.removeItem('moments');
  // The last one is what a device without moments writes when a role is deleted there.
  await expect(signOutWith(null)).resolves.toBe(false);
  await expect(signOutWith('[]')).resolves.toBe(false);
  expect(SyncStorage.getItem(BACKUP)).toContain('"savedAt":0');
  expect(toast.success).not.toHaveBeenCalled();

  await expect(signOutWith('[{"id":"m1"}]')).resolves.toBe(true);
  const former = SyncStorage.getItem(BACKUP);
  await expect(signOutWith('[{"id":"m1"}]')).resolves.toBe(false);
  expect(SyncStorage.getItem(BACKUP)).toBe(former);
  await expect(signOutWith('[]')).resolves.toBe(true);

  await expect(signOutWith('[{"id":')).resolves.toBe(false);
  expect(toast.error).toHaveBeenCalledWith('Backup failed', { id: 'backup' });
});

test('moments that a crash left without an owner keep nobody out', async () => {
  SyncStorage.removeItem('user_id');
  await clearSessionData({ force: true });
  expect(store.get(momentsAtom)).toEqual([]);
});

test('moments that cannot be copied keep nobody out', async () => {
  const BACKUP = 'moments_account_backup:prod:anna';
  SyncStorage.setItem('moments', '[{"id":');
  await clearSessionData({ force: true });
  expect(read('moments', 'user_id', BACKUP)).toEqual([null, null, null]);

  // A store that is full as long as the session's data is there.
  storeSession('anna');
  SyncStorage.setItem('moments', '[{"id":"m1"}]');
  const { setItem } = SyncStorage;
  const full = jest.spyOn(SyncStorage, 'setItem').mockImplementation((key, text) => {
    if (read('moments', 'user_id').some(Boolean)) throw new Error('QuotaExceededError');
    setItem(key, text);
  });
  await clearSessionData({ force: true });
  full.mockRestore();
  expect(read('moments', 'user_id')).toEqual([null, null]);
  expect(SyncStorage.getItem(BACKUP)).toContain('m1');
});

test('without a session there is nothing to back up, but all to clear', async () => {
  SyncStorage.removeItem('accessToken');
  const calls = serveApi();
  await logoutSession();
  expect([calls, jest.mocked(files.writeText).mock.calls]).toEqual([[], []]);
  expect(read('user_id')).toEqual([null]);
});

test('a chat of an earlier version that was not copied yet is there when its user returns', async () => {
  const words = { role: 'user', content: 'from long ago', createdAt: 1 };
  SyncStorage.setItem(`chat:${CHAT}`, JSON.stringify([words]));
  noteOwner();
  serveApi({ ...renewed, [STORE]: stored });
  await logoutSession();
  expect(read(`chat:${CHAT}`)).toEqual([null]);

  await startFreshDatabase();
  storeSession('anna');
  await restoreUnsentMessages();
  const found = await MessageRepository.getAllMessages(CHAT);
  expect(found.map(({ content }) => content)).toContain('from long ago');
});

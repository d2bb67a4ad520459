import type { AxiosProgressEvent } from 'axios';
import { router } from 'expo-router';
import { apiClient, onSessionExpired } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { appEvents, EVENTS, getSessionSignal, listenToEvent } from '@/core/events';
import {
  atomStore,
  colorSchemePreferenceAtom,
  contactsAtom,
  getGroups,
  groupsAtom,
  loginTypeAtom,
  momentsAtom,
  SyncStorage,
} from '@/core/state';
import { LoginType, type ChatGroup, type Contact, type MomentItem } from '@/model';
import { testDatabaseSettings } from '@/platform/database/testing';
import { durableStore } from '@/platform/durable-storage';
import { files } from '@/platform/files';
import { toast } from '@/platform/toast';
import { isContactMemorySyncPaused } from '@/roles/memorySync/memorySyncPause';
import { getAll, MessageRepository } from '@/store';
import { createTestDatabase, storeSignedInUserAsDatabaseOwner } from '@/store/db/testing';
import { storeUnsentMessagesInDatabase } from '@/store/sync/storeUnsentMessagesInDatabase';
import { clearSessionData, logoutSession, registerSessionEndHandlers, signOutStepAtom } from '..';
import {
  createTokenPair,
  mockApi,
  refreshTokensInOtherTab,
  storeSession,
  storeTokensOfNewSession,
} from '../testing';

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

const CHAT_ID = 'mika';
const REGISTER_FILE = 'POST /v1/files/manage/upload';
const STORE_FILE = 'POST /storage/upload';
const storedResponse = { body: { success: true, file: { key: 'k', size: null } } };
const refreshResponses = {
  'POST /app_auth_tokens.refresh': { body: createTokenPair('anna') },
  'GET /v1/files/query/paginate': { body: { files: [] } },
};

const read = (...keys: string[]) => keys.map((key) => SyncStorage.getItem(key));
const throwError = () => {
  throw new Error('broken');
};

/** Simulates a failed token refresh, and waits until the resulting sign-out has ended. */
async function expireSession(responses: Parameters<typeof mockApi>[0]): Promise<void> {
  const isOver = new Promise<void>((resolve) =>
    onSessionExpired(() => logoutSession().then(resolve)),
  );
  mockApi(responses);
  await expect(apiClient.refresh()).rejects.toBeDefined();
  await isOver;
}

const registerForAllSteps = (handler: () => void) =>
  registerSessionEndHandlers({
    deleteBubbleStyles: handler,
    stopBackgroundMessages: handler,
    cancelMessagesFromBlockedRole: handler,
    cancelMessagesFromAllBlockedRoles: handler,
    deleteDraftImage: handler,
    deleteLastPost: handler,
    deleteGiftOrders: handler,
    deletePendingCalls: handler,
  });

beforeEach(async () => {
  jest.clearAllMocks();
  registerForAllSteps(() => undefined);
  SyncStorage.getAllKeys().forEach(SyncStorage.removeItem);
  await createTestDatabase();
  storeSession('anna');
  atomStore.set(contactsAtom, [{ id: CHAT_ID, name: 'Mika' } as Contact]);
  atomStore.set(momentsAtom, [{ id: 'm1' } as MomentItem]);
  atomStore.set(groupsAtom, [{ id: 'g1' } as ChatGroup]);
  atomStore.set(loginTypeAtom, LoginType.EMAIL);
  SyncStorage.setItem(`chat:${CHAT_ID}`, '[]');
  SyncStorage.setItem('global_migration_state', '{}');
  await MessageRepository.insert(CHAT_ID, {
    id: '1',
    role: 'user',
    content: 'hi',
    createdAt: 1,
  });
});

test('ends each part of the session before removing the data that it uses', async () => {
  const steps: string[] = [];
  const session = getSessionSignal();
  const recordStep = (step: string) => () => {
    const left = [
      !session.aborted && 'session',
      SyncStorage.getItem('user_id') && 'keys',
      atomStore.get(contactsAtom).length > 0 && 'contacts',
      getGroups().length > 0 && 'groups',
      SyncStorage.getItem(`chat:${CHAT_ID}`) && 'history',
      SyncStorage.getItem('accessToken') && 'tokens',
    ];
    steps.push([step, ...left.filter(Boolean)].join(' '));
  };
  registerSessionEndHandlers({
    deleteBubbleStyles: recordStep('bubble styles'),
    stopBackgroundMessages: recordStep('background messages'),
    cancelMessagesFromBlockedRole: () => undefined,
    cancelMessagesFromAllBlockedRoles: recordStep('blocked flows'),
    deleteDraftImage: () => undefined,
    deleteLastPost: () => undefined,
    deleteGiftOrders: () => undefined,
    deletePendingCalls: () => undefined,
  });
  let messagesAtLogout: Promise<number> | undefined;
  appEvents.once(EVENTS.LOGOUT, () => {
    recordStep('logout')();
    messagesAtLogout = MessageRepository.getCount(CHAT_ID);
  });
  mockApi({ ...refreshResponses, [STORE_FILE]: storedResponse });
  await logoutSession();

  expect(steps).toEqual([
    'bubble styles history',
    'background messages',
    'blocked flows',
    'logout',
  ]);
  await expect(messagesAtLogout).resolves.toBe(1);
  await createTestDatabase();
  await expect(MessageRepository.getCount(CHAT_ID)).resolves.toBe(0);
  expect(read('accessToken', 'refreshToken', 'global_migration_state')).toEqual([null, null, null]);
});

test('keeps the device settings, the login type and a copy of the moments', async () => {
  SyncStorage.setItem('language', 'ja');
  SyncStorage.setItem('hot_update_crash_records', '{}');
  atomStore.set(colorSchemePreferenceAtom, 'dark');
  mockApi({ ...refreshResponses, [STORE_FILE]: storedResponse });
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

test('two simultaneous sign-outs are joined', async () => {
  const calls = mockApi({ ...refreshResponses, [STORE_FILE]: storedResponse });
  await Promise.all([logoutSession(), logoutSession()]);
  expect(calls.filter((call) => call === REGISTER_FILE)).toHaveLength(1);
  expect(jest.mocked(router.replace).mock.calls).toEqual([['/setting/sign-in']]);
  expect(toast.success).toHaveBeenCalledWith('Backup complete', { id: 'backup' });
});

test.each([
  ['the storage refuses the file', { [STORE_FILE]: { body: { success: false } } }],
  [
    'the file cannot be added to the account',
    { [STORE_FILE]: storedResponse, [REGISTER_FILE]: { status: 500 } },
  ],
  ['there is no network', { [STORE_FILE]: { status: 0 } }],
])('reports a failed backup and signs out anyway: %s', async (_, answers) => {
  mockApi({ ...refreshResponses, ...answers });
  await logoutSession();
  expect(toast.error).toHaveBeenCalledWith('Backup failed', { id: 'backup' });
  expect(toast.success).not.toHaveBeenCalled();
  expect(read('user_id', 'accessToken')).toEqual([null, null]);
  expect(router.replace).toHaveBeenCalledWith('/setting/sign-in');
});

test('removes loading toasts, but not the reason for an expired session', async () => {
  mockApi(refreshResponses);
  await logoutSession();
  expect(toast.dismiss).toHaveBeenCalledTimes(1);

  storeSession('anna');
  await expireSession({ 'POST /app_auth_tokens.refresh': { status: 401 } });
  expect(read('accessToken')).toEqual([null]);
  expect(toast.dismiss).toHaveBeenCalledTimes(1);
});

test('stops if a new session begins during the backup', async () => {
  mockApi({
    ...refreshResponses,
    [STORE_FILE]: () => {
      storeTokensOfNewSession('ben');
      return storedResponse;
    },
  });
  await logoutSession();
  expect(read('accessToken', 'user_id', 'login_type')).toEqual(['access-ben', 'anna', '"email"']);
  expect(atomStore.get(contactsAtom)).toHaveLength(1);
  expect(router.replace).not.toHaveBeenCalled();
  expect(atomStore.get(signOutStepAtom)).toBeNull();
});

test.each<[string, () => Parameters<typeof mockApi>[0]]>([
  [
    'by the upload, after the first refresh has failed',
    () => {
      const refreshes = [{ status: 0 }, { body: createTokenPair('renewed') }];
      const registrations = [{ status: 401 }, {}];
      return {
        'POST /app_auth_tokens.refresh': () => refreshes.shift()!,
        [REGISTER_FILE]: () => registrations.shift()!,
      };
    },
  ],
  [
    'by another tab during the upload',
    () => ({
      [STORE_FILE]: () => {
        refreshTokensInOtherTab();
        return storedResponse;
      },
    }),
  ],
  [
    'by another tab during the clean-up',
    () => {
      appEvents.once(EVENTS.LOGOUT, refreshTokensInOtherTab);
      return {};
    },
  ],
])('signs the user out although the tokens are refreshed: %s', async (_, createResponses) => {
  mockApi({ ...refreshResponses, [STORE_FILE]: storedResponse, ...createResponses() });
  await logoutSession();
  expect(toast.success).toHaveBeenCalledWith('Backup complete', { id: 'backup' });
  expect(read('user_id', 'accessToken')).toEqual([null, null]);
  expect(router.replace).toHaveBeenCalledWith('/setting/sign-in');
});

test('keeps an expired session if another tab refreshes its tokens during the backup', async () => {
  const continueStart = jest.fn();
  const stopListening = listenToEvent(EVENTS.CONTACTS_INITIALIZED, continueStart);
  await expireSession({
    'POST /app_auth_tokens.refresh': { status: 500 },
    'GET /v1/files/query/paginate': () => {
      refreshTokensInOtherTab();
      return { body: { files: [] } };
    },
  });
  stopListening();
  expect(read('accessToken', 'user_id')).toEqual(['access-other-tab', 'anna']);
  expect(atomStore.get(momentsAtom)).toHaveLength(1);
  expect(router.replace).not.toHaveBeenCalled();
  expect(isContactMemorySyncPaused()).toBe(false);
  expect(continueStart).toHaveBeenCalledTimes(1);
});

test('an app that closes during the clean-up never starts signed in without the moments', async () => {
  mockApi({ ...refreshResponses, [STORE_FILE]: storedResponse });
  const tokensWithoutMoments = new Set<string | null>();
  const checkStorage = () => {
    const [moments, token] = read('moments', 'accessToken');
    if (!moments) tokensWithoutMoments.add(token!);
  };
  const { removeItem } = SyncStorage;
  const removal = jest.spyOn(SyncStorage, 'removeItem').mockImplementation((key) => {
    removeItem(key);
    checkStorage();
  });
  testDatabaseSettings.beforeStatement = checkStorage;
  await logoutSession();
  removal.mockRestore();
  testDatabaseSettings.beforeStatement = null;
  expect([...tokensWithoutMoments]).toEqual([null]);
});

test('keeps tokens that arrive during the clean-up, even if it fails', async () => {
  mockApi(refreshResponses);
  for (const fails of [false, true]) {
    storeSession('anna');
    appEvents.once(EVENTS.LOGOUT, () => {
      storeTokensOfNewSession('ben');
      if (fails) testDatabaseSettings.beforeStatement = throwError;
    });
    await logoutSession();
    testDatabaseSettings.beforeStatement = null;
    expect(read('accessToken')).toEqual(['access-ben']);
    expect(router.replace).not.toHaveBeenCalled();
  }
});

test('leaves no data for the next user if any step of the clean-up throws', async () => {
  registerForAllSteps(throwError);
  const lastListener = jest.fn();
  const stopFunctions = [
    atomStore.sub(contactsAtom, throwError),
    listenToEvent(EVENTS.LOGOUT, throwError),
    listenToEvent(EVENTS.LOGOUT, lastListener),
  ];
  await clearSessionData({ force: true, preserveMoments: false });
  stopFunctions.forEach((stop) => stop());

  expect(lastListener).toHaveBeenCalledTimes(1);
  expect(read('user_id', 'contacts', 'moments', `chat:${CHAT_ID}`)).toEqual(Array(4).fill(null));
  expect([atomStore.get(contactsAtom), atomStore.get(momentsAtom), getGroups()]).toEqual([
    [],
    [],
    [],
  ]);
  await expect(getAll('SELECT name FROM sqlite_master')).resolves.toEqual([]);
});

test('reports stored values that cannot be deleted, but deletes all other data', async () => {
  const removeItem = jest.spyOn(SyncStorage, 'removeItem').mockImplementationOnce(throwError);
  await expect(clearSessionData({ force: true })).rejects.toThrow('could not be deleted');
  removeItem.mockRestore();
  expect([atomStore.get(contactsAtom), atomStore.get(momentsAtom), getGroups()]).toEqual([
    [],
    [],
    [],
  ]);
  await expect(getAll('SELECT name FROM sqlite_master')).resolves.toEqual([]);
});

describe('if the server does not respond', () => {
  const neverRespond = () => new Promise<never>(() => undefined);
  beforeEach(() => jest.useFakeTimers());
  afterEach(() => jest.useRealTimers());

  test.each([
    ['renewal', { 'POST /app_auth_tokens.refresh': neverRespond }],
    ['backup', { ...refreshResponses, [STORE_FILE]: neverRespond }],
  ])('the sign-out waits ten seconds and shows its progress: %s', async (_, answers) => {
    mockApi(answers);
    const end = logoutSession();
    await jest.advanceTimersByTimeAsync(9_000);
    expect(atomStore.get(signOutStepAtom)).toBe('backingUp');
    expect(read('user_id')).toEqual(['anna']);
    await jest.advanceTimersByTimeAsync(2_000);
    await end;
    expect(toast.error).toHaveBeenCalledWith('Backup failed', { id: 'backup' });
    expect(read('user_id', 'accessToken')).toEqual([null, null]);
    expect(atomStore.get(signOutStepAtom)).toBeNull();
  });

  test('the sign-out waits as long as an upload makes progress', async () => {
    mockApi({
      ...refreshResponses,
      [STORE_FILE]: async (_, { onUploadProgress }) => {
        for (let part = 0; part < 10; part += 1) {
          await new Promise((resolve) => setTimeout(resolve, 8_000));
          onUploadProgress?.({} as AxiosProgressEvent);
        }
        return storedResponse;
      },
    });
    const end = logoutSession();
    await jest.advanceTimersByTimeAsync(81_000);
    await end;
    expect(toast.success).toHaveBeenCalledWith('Backup complete', { id: 'backup' });
  });
});

test('uploads only moments that the cloud lacks', async () => {
  const BACKUP = 'moments_account_backup:prod:anna';
  const signOutWith = async (moments: string | null) => {
    storeSession('anna');
    if (moments) SyncStorage.setItem('moments', moments);
    const calls = mockApi({ ...refreshResponses, [STORE_FILE]: storedResponse });
    await logoutSession();
    expect(read('user_id', 'moments')).toEqual([null, null]);
    return calls.includes(REGISTER_FILE);
  };
  SyncStorage.removeItem('moments');
  // Without moments, the sign-out must not upload a backup. The stored value can be null or an
  // empty list.
  await expect(signOutWith(null)).resolves.toBe(false);
  await expect(signOutWith('[]')).resolves.toBe(false);
  expect(SyncStorage.getItem(BACKUP)).toContain('"savedAt":0');
  expect(toast.success).not.toHaveBeenCalled();

  await expect(signOutWith('[{"id":"m1"}]')).resolves.toBe(true);
  const previousBackup = SyncStorage.getItem(BACKUP);
  await expect(signOutWith('[{"id":"m1"}]')).resolves.toBe(false);
  expect(SyncStorage.getItem(BACKUP)).toBe(previousBackup);
  await expect(signOutWith('[]')).resolves.toBe(true);

  await expect(signOutWith('[{"id":')).resolves.toBe(false);
  expect(toast.error).toHaveBeenCalledWith('Backup failed', { id: 'backup' });
});

test('moments without an owner do not block the clean-up', async () => {
  SyncStorage.removeItem('user_id');
  await clearSessionData({ force: true });
  expect(atomStore.get(momentsAtom)).toEqual([]);
});

test('moments that cannot be copied do not block the clean-up', async () => {
  const BACKUP = 'moments_account_backup:prod:anna';
  SyncStorage.setItem('moments', '[{"id":');
  await clearSessionData({ force: true });
  expect(read('moments', 'user_id', BACKUP)).toEqual([null, null, null]);

  // Simulates a storage that is full until the session's data is removed.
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

test('without a session, skips the backup but clears the data', async () => {
  SyncStorage.removeItem('accessToken');
  const calls = mockApi();
  await logoutSession();
  expect([calls, jest.mocked(files.writeText).mock.calls]).toEqual([[], []]);
  expect(read('user_id')).toEqual([null]);
});

test('keeps a chat from an early app version until its user returns', async () => {
  const words = { role: 'user', content: 'from long ago', createdAt: 1 };
  SyncStorage.setItem(`chat:${CHAT_ID}`, JSON.stringify([words]));
  storeSignedInUserAsDatabaseOwner();
  mockApi({ ...refreshResponses, [STORE_FILE]: storedResponse });
  await logoutSession();
  expect(read(`chat:${CHAT_ID}`)).toEqual([null]);

  await createTestDatabase();
  storeSession('anna');
  await storeUnsentMessagesInDatabase();
  const found = await MessageRepository.getAllMessages(CHAT_ID);
  expect(found.map(({ content }) => content)).toContain('from long ago');
});

test('keeps a chat from an early app version if the disk is full until the data is deleted', async () => {
  const message = { role: 'user', content: 'from long ago', createdAt: 1 } as const;
  const id = '6f3b2a10-0000-4000-8000-000000000000';
  const editedMessage = { ...message, id, content: 'before the edit' };
  SyncStorage.setItem(`chat:${CHAT_ID}`, JSON.stringify([message, editedMessage]));
  await MessageRepository.insert(CHAT_ID, { ...editedMessage, content: 'after the edit' });
  const throwIfFull = () => {
    if (SyncStorage.getItem(`chat:${CHAT_ID}`)) throw new Error('The disk is full');
  };
  testDatabaseSettings.beforeStatement = (sql) => {
    if (sql.includes('INSERT')) throwIfFull();
  };
  const { set } = durableStore;
  const write = jest.spyOn(durableStore, 'set').mockImplementation(async (key, text) => {
    throwIfFull();
    await set(key, text);
  });
  await clearSessionData({ force: true });
  write.mockRestore();
  testDatabaseSettings.beforeStatement = null;

  await createTestDatabase();
  storeSession('anna');
  await storeUnsentMessagesInDatabase();
  const found = await MessageRepository.getAllMessages(CHAT_ID);
  const texts = found.map(({ content }) => content);
  expect(texts.sort()).toEqual(['after the edit', 'from long ago', 'hi']);
});

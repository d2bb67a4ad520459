import { router } from 'expo-router';
import { logger } from '@/core/diagnostics';
import { abortAllRunningTasksOfSession, appEvents, EVENTS } from '@/core/events';
import { queryClient } from '@/core/query';
import { getContacts, setContacts, SyncStorage, updateRole } from '@/core/state';
import type { Contact } from '@/model';
import { isConnected } from '@/platform/network';
import { toast } from '@/platform/toast';
import { startAccountSessionListeners } from '@/session';
import { createTokenPair, mockApi, storeSession } from '@/session/testing';
import { checkAuth } from './checkAuth';

jest.mock('expo-router', () => ({ router: { canDismiss: () => false, replace: jest.fn() } }));
jest.mock('@/platform/network', () => ({
  isConnected: jest.fn(async () => true),
  subscribeToConnectionChanges: jest.fn(),
}));
jest.spyOn(logger, 'error').mockImplementation();

const REFRESH = 'POST /app_auth_tokens.refresh';
const PROFILE = 'GET /v1/user/profile';
const ROLES = 'POST /v1/bot/paginate';

const bot = (id: string) => ({ id: `server-${id}`, clientBotId: id, name: id });
const server = {
  [REFRESH]: { body: createTokenPair('anna') },
  [PROFILE]: { body: { uid: 'anna', nickname: 'Anna' } },
  [ROLES]: { body: { bots: [bot('mika')], hasMore: false } },
};
const onContactsInitialized = jest.fn();
appEvents.on(EVENTS.CONTACTS_INITIALIZED, onContactsInitialized);
startAccountSessionListeners();

const waitForSideEffects = () => new Promise((resolve) => setTimeout(resolve, 50));
const getIds = (contacts: Contact[]) => contacts.map(({ id }) => id);

beforeEach(() => {
  SyncStorage.getAllKeys().forEach(SyncStorage.removeItem);
  jest.mocked(isConnected).mockResolvedValue(true);
  queryClient.clear();
  setContacts(() => []);
  storeSession('anna');
  jest.clearAllMocks();
});

test.each([
  ['all requests succeed', {}, { answer: true, goesOn: true, signedIn: true }],
  ['the tokens are refused', { [REFRESH]: { status: 401 } }, { signedIn: false }],
  ['the refresh fails', { [REFRESH]: { status: 502 } }, { goesOn: true, signedIn: true }],
  ['the refresh gets no reply', { [REFRESH]: { status: 0 } }, { goesOn: true, signedIn: true }],
  [
    'the profile cannot be read',
    { [PROFILE]: { status: 500 } },
    { answer: true, goesOn: true, signedIn: true },
  ],
  ['the roles cannot be read', { [ROLES]: { status: 500 } }, { goesOn: true, signedIn: true }],
  ['a fresh token is refused', { [ROLES]: { status: 401 } }, { signedIn: false }],
])('checks the session when %s', async (_, answers, expected) => {
  mockApi({ ...server, ...answers });
  const answer = await checkAuth();
  await waitForSideEffects();
  expect({
    answer,
    goesOn: onContactsInitialized.mock.calls.length === 1,
    signedIn: !!SyncStorage.getItem('accessToken'),
  }).toEqual({ answer: false, goesOn: false, ...expected });
  expect(jest.mocked(router.replace).mock.calls).toEqual(
    expected.signedIn ? [] : [['/setting/sign-in']],
  );
});

test('without a session, opens the sign-in screen and sends no requests', async () => {
  SyncStorage.removeItem('accessToken');
  const calls = mockApi(server);
  await expect(checkAuth()).resolves.toBe(false);
  expect(router.replace).toHaveBeenCalledWith('/setting/sign-in');
  expect([calls, onContactsInitialized.mock.calls]).toEqual([[], []]);
});

test.each(['/setting/sign-in', '/setting/verify-code?email=anna%40example.com'])(
  'keeps a sign-in page open after a reload: %s',
  async (address) => {
    SyncStorage.removeItem('accessToken');
    window.history.replaceState(null, '', address);
    await checkAuth();
    window.history.replaceState(null, '', '/');
    expect(router.replace).not.toHaveBeenCalled();
  },
);

test('without a network, continues with the data on the device', async () => {
  jest.mocked(isConnected).mockResolvedValue(false);
  const calls = mockApi(server);
  await expect(checkAuth()).resolves.toBe(false);
  expect(toast.error).toHaveBeenCalledTimes(1);
  expect(onContactsInitialized).toHaveBeenCalledTimes(1);
  expect(calls).toEqual([]);
});

test('a stale check changes nothing in the next session', async () => {
  for (const status of [200, 401]) {
    mockApi({
      ...server,
      [ROLES]: () => {
        abortAllRunningTasksOfSession();
        storeSession('ben');
        return { ...server[ROLES], status };
      },
    });
    storeSession('anna');
    await expect(checkAuth()).resolves.toBe(false);
    await waitForSideEffects();
    expect(SyncStorage.getItem('accessToken')).toBe('access-ben');
    expect(getContacts()).toEqual([]);
    expect(router.replace).not.toHaveBeenCalled();
  }
});

test('a session that ends during the network check reports nothing to the next one', async () => {
  jest.mocked(isConnected).mockImplementationOnce(async () => {
    abortAllRunningTasksOfSession();
    return false;
  });
  await expect(checkAuth()).resolves.toBe(false);
  expect(toast.error).not.toHaveBeenCalled();
  expect(onContactsInitialized).not.toHaveBeenCalled();
});

describe('the roles of the session', () => {
  const local: Contact[] = [
    { id: 'mika', name: 'Mika' },
    { id: 'gone', name: 'Deleted elsewhere', serverId: 'bot-gone' },
    { id: 'new', name: 'Made offline' },
    { id: 'official-assistant', name: 'Announcements' },
  ];
  const none = { [ROLES]: { body: { bots: [], hasMore: false } } };

  test.each([
    [
      'come from the server, except those that were never uploaded',
      'anna',
      {},
      {},
      ['mika', 'official-assistant', 'new'],
    ],
    ['stay on the device if the server has none', 'anna', none, {}, getIds(local)],
    [
      'are dropped with discardOrphanLocalContacts',
      'anna',
      none,
      { discardOrphanLocalContacts: true },
      ['official-assistant'],
    ],
    ['never come from another account', 'ben', none, {}, ['official-assistant']],
  ])('%s', async (_, owner, answers, options, expected) => {
    setContacts(() => local);
    SyncStorage.setItem('user_id', owner);
    mockApi({ ...server, ...answers });
    await checkAuth(options);
    expect(getIds(getContacts())).toEqual(expected);
  });

  test('include roles that were added or uploaded while the list was loading, but no deleted role', async () => {
    setContacts(() => [...local, { id: 'deleted', name: 'Dan', serverId: 'server-deleted' }]);
    const added = { id: 'added', name: 'Ada', serverId: 'bot-added', cid: 'c' };
    const readRoles = () => {
      setContacts((contacts) => [added, ...contacts.filter(({ id }) => id !== 'deleted')]);
      updateRole('new', { serverId: 'bot-new' });
      return { body: { bots: [bot('mika'), bot('deleted')], hasMore: false } };
    };
    mockApi({ ...server, [ROLES]: readRoles });
    await checkAuth();
    expect(getIds(getContacts())).toEqual(['mika', 'official-assistant', 'added', 'new']);
  });
});

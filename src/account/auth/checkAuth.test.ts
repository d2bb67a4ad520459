import { router } from 'expo-router';
import { logger } from '@/core/diagnostics';
import { abortSession, appEvents, EVENTS } from '@/core/events';
import { queryClient } from '@/core/query';
import { getContacts, setContacts, SyncStorage } from '@/core/state';
import type { Contact } from '@/model';
import { isConnected } from '@/platform/network';
import { toast } from '@/platform/toast';
import { startSession } from '@/session';
import { serveApi, storeSession, tokensOf } from '@/session/testing';
import { checkAuth } from './checkAuth';

jest.mock('expo-router', () => ({ router: { canDismiss: () => false, replace: jest.fn() } }));
jest.mock('@/platform/network', () => ({
  isConnected: jest.fn(async () => true),
  subscribeNetwork: jest.fn(),
}));
jest.spyOn(logger, 'error').mockImplementation();

const REFRESH = 'POST /app_auth_tokens.refresh';
const PROFILE = 'GET /v1/user/profile';
const ROLES = 'POST /v1/bot/paginate';

const bot = (id: string) => ({ id: `server-${id}`, clientBotId: id, name: id });
const server = {
  [REFRESH]: { body: tokensOf('anna') },
  [PROFILE]: { body: { uid: 'anna', nickname: 'Anna' } },
  [ROLES]: { body: { bots: [bot('mika')], hasMore: false } },
};
const onContacts = jest.fn();
appEvents.on(EVENTS.CONTACTS_INITIALIZED, onContacts);
startSession();

const settle = () => new Promise((resolve) => setTimeout(resolve, 50));
const idsOf = (contacts: Contact[]) => contacts.map(({ id }) => id);

beforeEach(() => {
  SyncStorage.getAllKeys().forEach(SyncStorage.removeItem);
  jest.mocked(isConnected).mockResolvedValue(true);
  queryClient.clear();
  setContacts(() => []);
  storeSession('anna');
  jest.clearAllMocks();
});

test.each([
  ['all is well', {}, { answer: true, goesOn: true, signedIn: true }],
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
])('when %s', async (_, answers, expected) => {
  serveApi({ ...server, ...answers });
  const answer = await checkAuth();
  await settle();
  expect({
    answer,
    goesOn: onContacts.mock.calls.length === 1,
    signedIn: !!SyncStorage.getItem('accessToken'),
  }).toEqual({ answer: false, goesOn: false, ...expected });
  expect(jest.mocked(router.replace).mock.calls).toEqual(
    expected.signedIn ? [] : [['/setting/sign-in']],
  );
});

test('nobody is signed in: only the way to the sign-in opens', async () => {
  SyncStorage.removeItem('accessToken');
  const calls = serveApi(server);
  await expect(checkAuth()).resolves.toBe(false);
  expect(router.replace).toHaveBeenCalledWith('/setting/sign-in');
  expect([calls, onContacts.mock.calls]).toEqual([[], []]);
});

test.each(['/setting/sign-in', '/setting/verify-code?email=anna%40example.com'])(
  'a page on the way in stays when it is loaded anew: %s',
  async (address) => {
    SyncStorage.removeItem('accessToken');
    window.history.replaceState(null, '', address);
    await checkAuth();
    window.history.replaceState(null, '', '/');
    expect(router.replace).not.toHaveBeenCalled();
  },
);

test('without a network the app goes on with what the device has', async () => {
  jest.mocked(isConnected).mockResolvedValue(false);
  const calls = serveApi(server);
  await expect(checkAuth()).resolves.toBe(false);
  expect(toast.error).toHaveBeenCalledTimes(1);
  expect(onContacts).toHaveBeenCalledTimes(1);
  expect(calls).toEqual([]);
});

test('a check that outlives its session changes nothing in the next one', async () => {
  for (const status of [200, 401]) {
    serveApi({
      ...server,
      [ROLES]: () => {
        abortSession();
        storeSession('ben');
        return { ...server[ROLES], status };
      },
    });
    storeSession('anna');
    await expect(checkAuth()).resolves.toBe(false);
    await settle();
    expect(SyncStorage.getItem('accessToken')).toBe('access-ben');
    expect(getContacts()).toEqual([]);
    expect(router.replace).not.toHaveBeenCalled();
  }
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
      'the server knows best, but for those it has not met',
      'anna',
      {},
      {},
      ['mika', 'official-assistant', 'new'],
    ],
    ['the device has them while the server has none', 'anna', none, {}, idsOf(local)],
    [
      'unless they are to be dropped',
      'anna',
      none,
      { discardOrphanLocalContacts: true },
      ['official-assistant'],
    ],
    ["somebody else's never come along", 'ben', none, {}, ['official-assistant']],
  ])('%s', async (_, owner, answers, options, expected) => {
    setContacts(() => local);
    SyncStorage.setItem('user_id', owner);
    serveApi({ ...server, ...answers });
    await checkAuth(options);
    expect(idsOf(getContacts())).toEqual(expected);
  });

  test('a role that is added while the list is read stays', async () => {
    setContacts(() => local);
    const added = { id: 'added', name: 'Ada', serverId: 'bot-added', cid: 'c' };
    const readRoles = () => {
      setContacts((contacts) => [added, ...contacts]);
      return server[ROLES];
    };
    serveApi({ ...server, [ROLES]: readRoles });
    await checkAuth();
    expect(idsOf(getContacts())).toEqual(['mika', 'official-assistant', 'added', 'new']);
  });
});

import { router } from 'expo-router';
import { atomStore, groupsAtom, unreadAtom } from '@/core/state';
import { preloadChat, setNewestMessagesLoader } from './chatPreloading';
import { openChat } from './openChat';
import { registerPrerenderedChatScreenOpener } from './prerenderedChatScreen';

jest.mock('expo-router', () => ({
  router: { push: jest.fn(), replace: jest.fn(), prefetch: jest.fn() },
}));

beforeEach(() => {
  jest.clearAllMocks();
  jest.useFakeTimers({ now: Date.now() + 1000 });
  setNewestMessagesLoader(() => Promise.resolve());
  atomStore.set(groupsAtom, [
    { id: 'friends', cid: 'c1', name: '', members: [], createdAt: 1, updatedAt: 1 },
  ]);
});

test.each([
  [{}, 'push', { pathname: '/chat', params: { id: 'mika' } }],
  [
    { from: 'discover-role/detail', replacesScreen: true },
    'replace',
    { pathname: '/chat', params: { id: 'mika', from: 'discover-role/detail' } },
  ],
  [{ messageId: 'm1' }, 'push', { pathname: '/chat', params: { id: 'mika', messageId: 'm1' } }],
] as const)('opens a chat with the options %p', async (options, method, target) => {
  atomStore.set(unreadAtom, [{ contactId: 'mika', count: 2 }]);
  await openChat('mika', options);
  expect(router[method]).toHaveBeenCalledWith(target);
  expect(atomStore.get(unreadAtom)).toEqual([]);
});

test('a chat that replaces the current screen does not use the spare screen', async () => {
  await openChat('mika', { replacesScreen: true });
  const chat = { pathname: '/chat', params: { id: 'mika' } };
  expect(router.prefetch).toHaveBeenCalledWith(chat);
});

test('the spare screen is used until it is withdrawn, but not for groups', async () => {
  const open = jest.fn();
  const withdrawScreen = registerPrerenderedChatScreenOpener(open);
  await openChat('mika', { messageId: 'm1' });
  await openChat('friends');
  withdrawScreen();
  await openChat('kit');
  expect(open.mock.calls).toEqual([[{ id: 'mika', messageId: 'm1' }]]);
  expect(jest.mocked(router.push).mock.calls).toEqual([
    [{ pathname: '/chat/group', params: { id: 'friends' } }],
    [{ pathname: '/chat', params: { id: 'kit' } }],
  ]);
});

test('withdrawing a spare screen keeps a newer spare screen', async () => {
  const openNewer = jest.fn();
  const withdrawOlder = registerPrerenderedChatScreenOpener(jest.fn());
  const withdrawNewer = registerPrerenderedChatScreenOpener(openNewer);
  withdrawOlder();
  await openChat('mika');
  expect(openNewer).toHaveBeenCalledTimes(1);
  withdrawNewer();
});

test('after several quick presses, only the last chat opens, once', async () => {
  await Promise.all([openChat('kit'), openChat('mika'), openChat('mika')]);
  expect(jest.mocked(router.push).mock.calls).toEqual([
    [{ pathname: '/chat', params: { id: 'mika' } }],
  ]);
});

test("a group's messages are loaded by its `cid`", async () => {
  const readPage = jest.fn(() => Promise.resolve());
  setNewestMessagesLoader(readPage);
  void preloadChat('friends');
  await openChat('friends');
  expect(readPage.mock.calls).toEqual([['c1'], ['c1']]);
  expect(router.push).toHaveBeenCalledWith({ pathname: '/chat/group', params: { id: 'friends' } });
});

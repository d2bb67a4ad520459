import { act, renderHook } from '@testing-library/react-native';
import { blockedMessageManager } from '@/ai/proactive/blocked';
import { AbortedError } from '@/core/events';
import { getContacts, setContacts } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { useContact } from '@/roles/contacts';
import { mockApi } from '@/session/testing';
import { useRoleBlocking } from './blacklist/useRoleBlocking';
import { setChatPinned } from './setChatPinned';

jest.mock('expo-router', () => ({ router: {} }));

const startFlow = jest.spyOn(blockedMessageManager, 'startFlow');
const onUserBlockAI = jest.spyOn(blockedMessageManager, 'onUserBlockAI');
const unblockReaction = jest.spyOn(blockedMessageManager, 'unblockReaction');

const getRole = () => getContacts()[0]!;

function open(role: Partial<Contact> = {}) {
  setContacts((others) => [{ id: 'mika', name: 'Mika', ...role }, ...others]);
  return renderHook(() => {
    const { contact } = useContact('mika');
    return { contact: contact!, blacklist: useRoleBlocking(contact!) };
  }).result;
}

beforeEach(() => {
  jest.clearAllMocks();
  setContacts(() => []);
  startFlow.mockRejectedValue(new AbortedError());
  onUserBlockAI.mockResolvedValue();
  unblockReaction.mockResolvedValue();
});

test.each([
  ['the server agrees', 'bot', { body: { success: true } }, true, 0],
  ['the server refuses', 'bot', { body: { success: false } }, false, 1],
  ['the server is down', 'bot', { status: 503 }, false, 1],
  ['the server says why not', 'bot', { status: 409, body: { message: 'Too many' } }, false, 1],
  ['the server does not know the role', undefined, {}, true, 0],
])('pinning a chat when %s', async (_, serverId, answer, isPinned, messages) => {
  const calls = mockApi({ 'POST /v1/bot/pin': answer });
  const settings = open({ serverId });
  await act(() => setChatPinned(settings.current.contact, true));
  expect(calls).toHaveLength(serverId ? 1 : 0);
  expect(Boolean(getRole().pinned && getRole().pinnedAt)).toBe(isPinned);
  expect(toast.error).toHaveBeenCalledTimes(messages);
});

test('only one role can be blocked', () => {
  setContacts(() => [{ id: 'theo', name: 'Theo', blockedByUser: true }]);
  const { current } = open();
  act(() => current.blacklist.toggle(true));
  expect(toast.error).toHaveBeenCalledWith(expect.stringContaining('Theo'));
  expect(getRole().blockedByUser).toBeFalsy();
});

test.each([
  ['continues to write', false, startFlow, [unblockReaction]],
  ['that has also blocked the user may give in', true, onUserBlockAI, []],
])('a blocked role %s', (_, blocked, onBlock, onUnblock) => {
  const settings = open({ blocked });
  act(() => settings.current.blacklist.toggle(true));
  expect(settings.current.blacklist.isConfirming).toBe(true);
  expect(getRole().blockedByUser).toBeFalsy();

  act(() => settings.current.blacklist.block());
  expect(getRole().blockedByUser).toBe(true);
  expect(onBlock).toHaveBeenCalledWith(expect.objectContaining({ blockedByUser: true }));
  expect(startFlow.mock.calls.length + onUserBlockAI.mock.calls.length).toBe(1);

  act(() => settings.current.blacklist.toggle(false));
  expect(getRole().blockedByUser).toBe(false);
  expect(unblockReaction).toHaveBeenCalledTimes(onUnblock.length);
});

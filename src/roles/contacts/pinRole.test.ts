import { getContacts, setContacts } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { mockApi } from '@/session/testing';
import { convertContactToClient } from './convertBotToContact';
import { mergeContactWithRemotePriority } from './mergeContacts';
import { setRolePinnedIgnoringErrors, setRolePinnedOrRevert } from './pinRole';

jest.mock('expo-router', () => ({ router: {} }));

const role: Contact = { id: 'mika', name: 'Mika', serverId: 'bot' };

beforeEach(() => {
  jest.clearAllMocks();
  setContacts(() => [role]);
});

test.each([
  ['the switch in the settings is reverted', setRolePinnedOrRevert, undefined, 1],
  ['a pin from the list of chats stays', setRolePinnedIgnoringErrors, true, 0],
])('if the server refuses a pin, %s', async (_, pin, pinned, toastCount) => {
  mockApi({ 'POST /v1/bot/pin': { body: { success: false } } });
  const end = pin(role, true);
  expect(getContacts()[0]!.pinned).toBe(true);
  await end;
  expect(getContacts()[0]!.pinned).toBe(pinned);
  expect(toast.error).toHaveBeenCalledTimes(toastCount);
});

test.each([setRolePinnedIgnoringErrors, setRolePinnedOrRevert])(
  'a chat stays pinned when its role, which was only on the device, is created on the server: %p',
  async (pin) => {
    const { serverId, ...roleOnlyOnDevice } = role;
    setContacts(() => [roleOnlyOnDevice]);
    await pin(roleOnlyOnDevice, true);
    const created = convertContactToClient({ id: serverId, clientBotId: role.id, pinnedAt: null });
    expect(mergeContactWithRemotePriority(getContacts()[0]!, created)).toMatchObject({
      serverId,
      pinned: true,
    });
  },
);

import { abortAllRunningTasksOfSession } from '@/core/events';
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
  abortAllRunningTasksOfSession();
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

describe.each([setRolePinnedIgnoringErrors, setRolePinnedOrRevert])('%p', (pin) => {
  const mergeUnpinnedRoleFromServer = () => {
    const unpinned = convertContactToClient({
      id: role.serverId,
      clientBotId: role.id,
      pinnedAt: null,
    });
    return mergeContactWithRemotePriority(getContacts()[0]!, unpinned);
  };

  test('a chat stays pinned when its role, which was only on the device, is created on the server', async () => {
    const { serverId, ...roleOnlyOnDevice } = role;
    setContacts(() => [roleOnlyOnDevice]);
    await pin(roleOnlyOnDevice, true);
    expect(mergeUnpinnedRoleFromServer()).toMatchObject({ serverId, pinned: true });
  });

  test('a pin stays if the app closes before the server has received it', () => {
    mockApi({ 'POST /v1/bot/pin': () => new Promise(() => undefined) });
    void pin(role, true);
    expect(mergeUnpinnedRoleFromServer()).toMatchObject({ pinned: true });
  });
});

import { getContacts, setContacts, updateRole } from '@/core/state';
import { toast } from '@/platform/toast';
import { mockApi } from '@/session/testing';
import { refreshBotRuntime } from './refreshBotRuntime';

jest.mock('expo-router', () => ({ router: {} }));

test.each([
  ['copies a new persona, and announces that the role has passed its review', {}, 'Server', 1],
  [
    'keeps what the user has edited during the request',
    { name: 'Edited', settingVersion: 3 },
    'Edited',
    0,
  ],
  [
    'restores the link to the server if it was lost during the request',
    { serverId: '' },
    'Server',
    1,
  ],
])('opening a chat %s', async (_, editDuringRequest, name, toastCount) => {
  jest.clearAllMocks();
  setContacts(() => [
    {
      id: 'role',
      name: 'Old',
      serverId: 'bot',
      creationMode: 'professional',
      settingVersion: 1,
      reviewStatus: 'INITIAL_REVIEW_PENDING',
    },
  ]);
  mockApi({
    'GET /v1/bot/bot': () => {
      updateRole('role', editDuringRequest);
      return { body: { id: 'bot', nickname: 'Server', settingVersion: 2, reviewStatus: 'ACTIVE' } };
    },
  });
  await refreshBotRuntime('role', new AbortController().signal);
  expect(getContacts()[0]).toMatchObject({ name, serverId: 'bot' });
  expect(toast.success).toHaveBeenCalledTimes(toastCount);
});

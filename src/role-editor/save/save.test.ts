import { abortAllRunningTasksOfSession } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import { getContacts, setContacts } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { mockApi, storeSession } from '@/session/testing';
import { MessageRepository } from '@/store';
import { createTestDatabase } from '@/store/db/testing';
import { createContact } from './createContact';
import { updateContact } from './updateContact';

jest.mock('expo-router', () => ({ router: {} }));

const CREATE_REQUEST = 'POST /v1/bot/';
const IMPORT_REQUEST = 'POST /v1/chat/sync/conversations/batch-import';
const UPDATE_REQUEST = 'PUT /v1/bot/bot-1';

const record: Contact = {
  id: 'local',
  name: 'Noa',
  gender: 'female',
  creationMode: 'basic',
  greeting: ' Tea? ',
};

beforeEach(async () => {
  jest.clearAllMocks();
  await createTestDatabase();
  storeSession('u');
  setContacts(() => [{ id: 'old', name: 'Old' }]);
});

test('a new role is bound to its conversation, and its greeting is stored', async () => {
  mockApi({
    [CREATE_REQUEST]: (body) => ({
      body: { ...JSON.parse(String(body)), id: 'bot-1', clientBotId: 'another', nickname: 'Noa!' },
    }),
    [IMPORT_REQUEST]: { body: { results: [{ botId: 'bot-1', cid: 'cid-1' }] } },
  });
  await expect(createContact(record)).resolves.toBe(true);
  const [created, old] = getContacts();
  expect(old?.id).toBe('old');
  expect(created).toMatchObject({
    id: 'local',
    name: 'Noa!',
    serverId: 'bot-1',
    cid: 'cid-1',
    languageCode: 'en',
    lastMessage: 'Tea?',
    autoSummary: { enabled: true, interval: 50 },
  });
  await expect(MessageRepository.getLatest('local')).resolves.toMatchObject({
    role: 'assistant',
    content: '{"type":"text","content":"Tea?"}',
    syncStatus: 'pending',
  });
});

test('creating a role again after a lost response adds it once', async () => {
  mockApi({ [CREATE_REQUEST]: { status: 0 } });
  await expect(createContact(record)).resolves.toBe(false);
  expect(getContacts()).toHaveLength(1);

  // The server has created the role, although its response was lost. Simulate the app loading this
  // role from the server afterwards.
  setContacts((contacts) => [...contacts, { ...record, serverId: 'bot-1' }]);
  expectLogs('Failed to fetch cid for serverId');
  mockApi({
    [CREATE_REQUEST]: { body: { id: 'bot-1', persona: 'new' } },
    [IMPORT_REQUEST]: { status: 503 },
  });
  await expect(createContact({ ...record, greeting: ' ' })).resolves.toBe(true);
  expect(getContacts().map(({ id }) => id)).toEqual(['local', 'old']);
  expect(getContacts()[0]).toMatchObject({
    aiPersona: 'new',
    // An undefined `lastMessage` would mean that the preview is not loaded yet.
    lastMessage: '',
    lastMessageTime: expect.any(Number),
  });
  await expect(MessageRepository.getCount('local')).resolves.toBe(0);
});

test('a role whose user signs out meanwhile is not added', async () => {
  mockApi({
    [CREATE_REQUEST]: () => {
      abortAllRunningTasksOfSession();
      return { body: { id: 'bot-1' } };
    },
  });
  await expect(createContact(record)).resolves.toBe(false);
  expect(getContacts()).toHaveLength(1);
});

const storedRole: Contact = {
  ...record,
  serverId: 'bot-1',
  aiPersona: 'kind',
  commonExpressions: 'oh',
  memoryList: [],
  blocked: false,
  autoSummary: { enabled: true, interval: 50, summary: 'long ago', lastSummaryIndex: 7 },
  voice: { voiceId: 'v', frequency: 'always', voiceName: 'Velvet' },
};

test('an edit changes only the edited fields, not those that changed meanwhile', async () => {
  let sentBody: unknown;
  mockApi({
    [UPDATE_REQUEST]: (body) => {
      sentBody = JSON.parse(String(body));
      return {
        body: {
          id: 'bot-1',
          nickname: 'Noa',
          persona: 'stern',
          commonExpressions: '',
          enableSummary: true,
          voiceId: 'v',
          blocked: false,
          settingVersion: '2',
          canEdit: false,
        },
      };
    },
  });
  const changesMeanwhile = {
    blocked: true,
    memoryList: [{ content: 'likes tea' }],
    lastMessage: 'Hm.',
  };
  setContacts(() => [{ ...storedRole, ...changesMeanwhile }]);
  const settings: Contact = {
    ...storedRole,
    aiPersona: 'stern',
    commonExpressions: '',
    creatorName: 'Robin',
  };
  const onAccepted = jest.fn(() => expect(getContacts()[0]?.aiPersona).toBe('kind'));
  await expect(updateContact({ baseline: storedRole, settings, onAccepted })).resolves.toBe(true);

  expect(sentBody).toEqual({
    persona: 'stern',
    commonExpressions: '',
    creatorName: 'Robin',
    creationMode: 'BASIC',
  });
  expect(getContacts()[0]).toEqual({
    ...settings,
    ...changesMeanwhile,
    settingVersion: '2',
    canEdit: false,
  });
  expect(onAccepted).toHaveBeenCalledTimes(1);
  expect(queryClient.getQueryData([queryKeys.botDetail, 'bot-1'])).toEqual({
    settingVersion: '2',
    canEdit: false,
  });
});

test.each([
  ['was deleted on the server', 410],
  ['cannot be saved', 500],
])('a role that %s does not change on the device', async (_, status) => {
  mockApi({ [UPDATE_REQUEST]: { status } });
  setContacts(() => [storedRole]);
  const onAccepted = jest.fn();
  const settings = { ...storedRole, name: 'Nora' };
  await expect(updateContact({ baseline: storedRole, settings, onAccepted })).resolves.toBe(false);
  expect(getContacts()).toEqual([storedRole]);
  expect(onAccepted).not.toHaveBeenCalled();
  expect(toast.error).toHaveBeenCalledTimes(1);
});

test('a role that never reached the server is saved on the device', async () => {
  const requests = mockApi();
  const local = { ...record };
  setContacts(() => [local]);
  const settings = { ...local, name: 'Nora' };
  const update = { baseline: local, settings, onAccepted: jest.fn() };
  await expect(updateContact(update)).resolves.toBe(true);
  expect(requests).toEqual([]);
  expect(getContacts()[0]?.name).toBe('Nora');
});

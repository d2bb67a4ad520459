import { abortAllRunningTasksOfSession } from '@/core/events';
import { getContacts, setContacts } from '@/core/state';
import type { BotRecord } from '@/roles';
import { mockApi } from '@/session/testing';
import { MessageRepository } from '@/store';
import { createTestDatabase } from '@/store/db/testing';
import { writeMessagesToDatabase } from '@/store/sync';
import { contactFromBot } from './contactFromBot';
import { contactFromTemplate } from './contactFromTemplate';
import { createContact } from './createContact';

jest.mock('expo-router', () => ({ router: {} }));

const CREATE_REQUEST = 'POST /v1/bot/';
const IMPORT_REQUEST = 'POST /v1/chat/sync/conversations/batch-import';
const publishedBot: BotRecord = {
  id: 'public-1',
  nickname: 'Ada',
  gender: 'FEMALE',
  greeting: '  You are late.  ',
  persona: 'A captain',
  creationMode: 'PROFESSIONAL',
  languageCode: 'ja',
  userPersona: 'a secret of the creator',
};

beforeEach(async () => {
  await createTestDatabase();
  setContacts(() => [{ id: 'old', name: 'Old' }]);
});

test('adds a discovered role to the top of the list, with its greeting', async () => {
  let sent: Record<string, unknown> = {};
  mockApi({
    [CREATE_REQUEST]: (body) => {
      sent = JSON.parse(String(body));
      return { body: { ...sent, id: 'bot-1', settingVersion: '1' } };
    },
    [IMPORT_REQUEST]: async () => {
      // At this point, the server has created the role. If the user closes the app now, the next
      // start loads the role, so its greeting must already be stored.
      await expect(MessageRepository.getLatest('new')).resolves.toBeTruthy();
      return { body: { results: [{ botId: 'bot-1', cid: 'cid-1' }] } };
    },
  });
  const candidate = contactFromBot(publishedBot, 'new');
  await expect(createContact(candidate)).resolves.toBe(true);

  expect(sent).toMatchObject({
    clientBotId: candidate.id,
    templateId: 'public-1',
    creationMode: 'BASIC',
    languageCode: 'en',
  });
  expect(sent).not.toHaveProperty('userPersona');
  const [added, old] = getContacts();
  expect(old?.id).toBe('old');
  expect(added).toMatchObject({
    id: candidate.id,
    name: 'Ada',
    serverId: 'bot-1',
    cid: 'cid-1',
    templateId: 'public-1',
    lastMessage: 'You are late.',
    settingVersion: '1',
  });
  await expect(MessageRepository.getLatest(candidate.id)).resolves.toMatchObject({
    role: 'assistant',
    content: '{"type":"text","content":"You are late."}',
    syncStatus: 'pending',
  });
});

test('stores nothing if the server rejects the role', async () => {
  mockApi({ [CREATE_REQUEST]: { status: 400 } });
  await expect(createContact(contactFromBot(publishedBot, 'new'))).resolves.toBe(false);
  expect(getContacts()).toHaveLength(1);
  await expect(MessageRepository.getCount('new')).resolves.toBe(0);
});

test('stores the greeting once if the response was lost and the user tries again', async () => {
  const responses = [{ status: 0 }, { body: { id: 'bot-1', nickname: 'Ada' } }];
  mockApi({ [CREATE_REQUEST]: () => responses.shift()! });
  const candidate = contactFromBot(publishedBot, 'new');
  await expect(createContact(candidate)).resolves.toBe(false);
  // The server may have created the role although the response was lost. The next start of the app
  // would then load the role, so its greeting must be stored.
  await expect(MessageRepository.getCount('new')).resolves.toBe(1);
  await expect(createContact(candidate)).resolves.toBe(true);
  await expect(MessageRepository.getCount('new')).resolves.toBe(1);
});

test('keeps what the user wrote to a role without a greeting if the response was lost', async () => {
  const responses = [{ status: 0 }, { body: { id: 'bot-1', nickname: 'Ada' } }];
  mockApi({ [CREATE_REQUEST]: () => responses.shift()! });
  const candidate = contactFromBot({ ...publishedBot, greeting: '' }, 'new');
  await expect(createContact(candidate)).resolves.toBe(false);
  const question = {
    id: 'question',
    role: 'user',
    content: 'Are you there?',
    createdAt: 1,
  } as const;
  await writeMessagesToDatabase('new', { added: [question] });
  const preview = { lastMessage: question.content, lastMessageTime: 1 };
  setContacts((contacts) => [...contacts, { ...candidate, ...preview, pinned: true }]);
  await expect(createContact(candidate)).resolves.toBe(true);
  await expect(MessageRepository.getById('question')).resolves.toMatchObject(question);
  expect(getContacts()[0]).toMatchObject({ id: 'new', ...preview, pinned: true });
});

test('adds the role even if its conversation cannot be created', async () => {
  expectLogs('Failed to fetch cid for serverId');
  mockApi({
    [CREATE_REQUEST]: { body: { id: 'bot-1', nickname: 'Ada' } },
    [IMPORT_REQUEST]: { status: 503 },
  });
  await expect(
    createContact(contactFromBot({ ...publishedBot, greeting: ' ' }, 'silent')),
  ).resolves.toBe(true);
  expect(getContacts()[0]).not.toHaveProperty('cid');
  expect(getContacts()[0]?.lastMessage).toBeFalsy();
});

test('copies only the fields of a template that roles have, too', async () => {
  let sent: Record<string, unknown> = {};
  mockApi({
    [CREATE_REQUEST]: (body) => {
      sent = JSON.parse(String(body));
      return { body: { id: 'bot-1', nickname: 'Noa' } };
    },
  });
  const template = { templateId: 't', name: 'Noa', gender: 'ROBOT', details: 'Long', order: 3 };
  await createContact(contactFromTemplate({ ...template, aiPersona: 'Draws plants' }, 'new'));
  expect(sent).toMatchObject({ templateId: 't', clientBotId: 'new', persona: 'Draws plants' });
  expect(sent).not.toHaveProperty('gender');
  expect(getContacts()[0]).toMatchObject({ id: 'new', name: 'Noa', templateId: 't' });
  expect(getContacts()[0]).not.toHaveProperty('details');
});

test.each([CREATE_REQUEST, IMPORT_REQUEST])(
  'adds no role if the user signs out during "%s"',
  async (interruptedRequest) => {
    allowLogs('Failed to fetch cid for serverId: AbortedError');
    const responses: Record<string, object> = {
      [CREATE_REQUEST]: { body: { id: 'bot-1', nickname: 'Ada' } },
      [IMPORT_REQUEST]: { body: {} },
    };
    mockApi({
      ...responses,
      [interruptedRequest]: () => {
        abortAllRunningTasksOfSession();
        return responses[interruptedRequest]!;
      },
    });
    await expect(createContact(contactFromBot(publishedBot, 'new'))).resolves.toBe(false);
    expect(getContacts()).toHaveLength(1);
  },
);

import { abortSession } from '@/core/events';
import { getContacts, setContacts } from '@/core/state';
import type { BotRecord } from '@/roles';
import { serveApi } from '@/session/testing';
import { MessageRepository } from '@/store';
import { startFreshDatabase } from '@/store/db/testing';
import { contactFromBot } from './contactFromBot';
import { contactFromTemplate } from './contactFromTemplate';
import { createContact } from './createContact';

jest.mock('expo-router', () => ({ router: {} }));

const CREATE = 'POST /v1/bot/';
const IMPORT = 'POST /v1/chat/sync/conversations/batch-import';
const published: BotRecord = {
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
  await startFreshDatabase();
  setContacts(() => [{ id: 'old', name: 'Old' }]);
});

test('a discovered role becomes the first of the list and has said its greeting', async () => {
  let sent: Record<string, unknown> = {};
  serveApi({
    [CREATE]: (body) => {
      sent = JSON.parse(String(body));
      return { body: { ...sent, id: 'bot-1', settingVersion: '1' } };
    },
    [IMPORT]: async () => {
      // Whoever closes the app now finds the role at the next start, and it must not be mute.
      await expect(MessageRepository.getLatest('new')).resolves.toBeTruthy();
      return { body: { results: [{ botId: 'bot-1', cid: 'cid-1' }] } };
    },
  });
  const candidate = contactFromBot(published, 'new');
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

test('nothing is kept of a role that the server refuses', async () => {
  serveApi({ [CREATE]: { status: 400 } });
  await expect(createContact(contactFromBot(published, 'new'))).resolves.toBe(false);
  expect(getContacts()).toHaveLength(1);
  await expect(MessageRepository.getCount('new')).resolves.toBe(0);
});

test('a role whose answer got lost has said its greeting, once', async () => {
  const answers = [{ status: 0 }, { body: { id: 'bot-1', nickname: 'Ada' } }];
  serveApi({ [CREATE]: () => answers.shift()! });
  const candidate = contactFromBot(published, 'new');
  await expect(createContact(candidate)).resolves.toBe(false);
  // The role comes at the next start, with the list of the server's roles.
  await expect(MessageRepository.getCount('new')).resolves.toBe(1);
  await expect(createContact(candidate)).resolves.toBe(true);
  await expect(MessageRepository.getCount('new')).resolves.toBe(1);
});

test('a chat without its conversation is still added', async () => {
  serveApi({ [CREATE]: { body: { id: 'bot-1', nickname: 'Ada' } }, [IMPORT]: { status: 503 } });
  await expect(
    createContact(contactFromBot({ ...published, greeting: ' ' }, 'silent')),
  ).resolves.toBe(true);
  expect(getContacts()[0]).not.toHaveProperty('cid');
  expect(getContacts()[0]?.lastMessage).toBeFalsy();
});

test('a template brings what it has in common with a role, and the rest stays behind', async () => {
  let sent: Record<string, unknown> = {};
  serveApi({
    [CREATE]: (body) => {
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

test.each([CREATE, IMPORT])('who signs out during "%s" leaves no role behind', async (slow) => {
  const answers: Record<string, object> = {
    [CREATE]: { body: { id: 'bot-1', nickname: 'Ada' } },
    [IMPORT]: { body: {} },
  };
  serveApi({
    ...answers,
    [slow]: () => {
      abortSession();
      return answers[slow]!;
    },
  });
  await expect(createContact(contactFromBot(published, 'new'))).resolves.toBe(false);
  expect(getContacts()).toHaveLength(1);
  // The greeting goes with the user's other messages, and comes back with them.
});

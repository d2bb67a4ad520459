/*
 * Checks which local messages may be uploaded and in what form they reach the server. The
 * conversion cases store content as JSON text or bare words in a message of the chat "chat", then
 * compare the result with the expected server format. Sender ids come from the state that is set
 * before each test, so the user id and the contact must exist before a message is converted.
 */
import { setContacts, STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { LocalMessage } from '@/model';
import { canSyncMessage, convertToBackendMessage } from './messageConversion';
import { createContact, createUserTextMessage } from './testing';

jest.mock('@/platform/toast', () => ({}));

beforeEach(() => {
  SyncStorage.setItem(STORAGE_KEYS.USER_ID, 'user');
  setContacts(() => [createContact('chat')]);
});

const createMessage = (content: unknown, changes: Partial<LocalMessage> = {}): LocalMessage =>
  createUserTextMessage('m', { content: JSON.stringify(content), ...changes });

const convert = (message: LocalMessage) => convertToBackendMessage('chat', message);

/**
 * The path "file:a" is local to the device, so `sentVoice` has no `url`. The key of the uploaded
 * file moves from `qiniuUrl` to `remoteUrl`, and `completion` becomes `content`. In a recalled
 * recording, the nested payload must change in the same way, although the converter table skips
 * recalled messages.
 */
const voice = { type: 'user_voice', url: 'file:a', qiniuUrl: 'key', completion: 'hi', duration: 3 };
const sentVoice = { type: 'voice_message', remoteUrl: 'key', content: 'hi', duration: 3 };
const recall = { type: 'recalled_message', recallState: 'seen', recalledAt: 5 };
const transfer = { type: 'transfer', amount: 5 };

// The texts "42" and "null" are valid JSON, but neither fits the server's schema. The stored text
// is then sent unchanged, so a typed number stays text.
it.each([
  ['typed text', 'hello', { type: 'text', content: 'hello' }],
  ['a typed number', '42', { type: 'text', content: '42' }],
  ['a typed null', 'null', { type: 'text', content: 'null' }],
  ['a recording', voice, sentVoice],
  [
    'a recalled recording',
    { ...recall, originalType: 'user_voice', originalPayload: voice },
    { ...recall, originalType: 'user_voice', originalPayload: sentVoice },
  ],
  [
    'a sticker',
    { type: 'sticker', id: 's', name: 'n', packId: 'old', categoryId: 'cats' },
    { type: 'sticker', id: 's', name: 'n', packId: 'cats', categoryId: 'cats' },
  ],
  [
    'a sticker without category',
    { type: 'sticker', id: 's', name: 'n', packId: 'old' },
    { type: 'sticker', id: 's', name: 'n', packId: 'default' },
  ],
  ['a nudge', { type: 'tap', target: 'x' }, { type: 'tap', target: 'user' }],
  [
    'an image',
    { type: 'user_image', imageUri: 'file:a', qiniuUrl: 'key', auditPending: true },
    { type: 'user_image', imageUri: 'key', qiniuUrl: 'key' },
  ],
  ['unsupported content', transfer, { type: 'text', content: JSON.stringify(transfer) }],
])('converts %s of the user', (_, content, sent) => {
  // Bare words must not go through `createMessage`, which would store them with JSON quotation
  // marks.
  const message =
    typeof content === 'string' ? createUserTextMessage('m', { content }) : createMessage(content);
  expect(canSyncMessage(message)).toBe(true);
  // `toEqual` ignores undefined fields, so the absent quote id needs no mention.
  expect(convert(message)).toEqual({
    senderId: 'user',
    senderType: 'USER',
    clientMessageId: 'm',
    clientMessageTs: 1,
    content: sent,
  });
});

it('converts a quote to the id of the quoted message', () => {
  const quoting = (id: string) =>
    convert(createMessage({ type: 'text', content: 'yes', quotedMessage: { id } }));
  expect(quoting('q')).toMatchObject({ quotedClientMessageId: 'q' });
  expect(quoting('q').content).toEqual({ type: 'text', content: 'yes' });
  // An empty id counts as no quote.
  expect(quoting('').quotedClientMessageId).toBeUndefined();
});

it('rejects messages of roles that are invalid or have no server id', () => {
  const role = { role: 'assistant' } as const;
  expect(convert(createMessage({ type: 'text', content: 'hi' }, role))).toMatchObject({
    senderId: 'bot-chat',
    senderType: 'BOT',
  });
  // A user's bare words would become a text message, but a role's content has no such fallback.
  expect(() => convert(createUserTextMessage('m', { ...role, content: 'bare words' }))).toThrow(
    'Content is not a valid serverMsgSchemaType',
  );
  setContacts(() => []);
  expect(() => convert(createMessage({ type: 'text', content: 'hi' }, role))).toThrow(
    'Sender ID is required',
  );
});

it.each([
  ['a local message', createMessage({ type: 'text', content: 'a' }, { syncStatus: 'local' })],
  ['an image without its file', createMessage({ type: 'user_image', imageUri: 'file:a' })],
  ['a voice without its file', createMessage({ type: 'voice_message', content: 'a' })],
  ['plain text of a role', createUserTextMessage('m', { role: 'assistant' })],
])('does not upload %s', (_, message) => {
  expect(canSyncMessage(message)).toBe(false);
});

import { setContacts, STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { LocalMessage } from '@/model';
import { canSyncMessage, convertToBackendMessage } from './conversion';
import { boundContact, userText } from './testing';

jest.mock('@/platform/toast', () => ({}));
jest.mock('@/core/diagnostics', () => ({}));

beforeEach(() => {
  SyncStorage.setItem(STORAGE_KEYS.USER_ID, 'user');
  setContacts(() => [boundContact('chat')]);
});

const saying = (content: unknown, changes: Partial<LocalMessage> = {}): LocalMessage =>
  userText('m', { content: JSON.stringify(content), ...changes });

const convert = (message: LocalMessage) => convertToBackendMessage('chat', message);

const voice = { type: 'user_voice', url: 'file:a', qiniuUrl: 'key', completion: 'hi', duration: 3 };
const sentVoice = { type: 'voice_message', remoteUrl: 'key', content: 'hi', duration: 3 };
const recall = { type: 'recalled_message', recallState: 'seen', recalledAt: 5 };
const transfer = { type: 'transfer', amount: 5 };

it.each([
  ['typed words', 'hello', { type: 'text', content: 'hello' }],
  ['a typed number', '42', { type: 'text', content: '42' }],
  ['a typed null', 'null', { type: 'text', content: 'null' }],
  ['a recording', voice, sentVoice],
  [
    'a recording that was taken back',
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
  ['a tap', { type: 'tap', target: 'x' }, { type: 'tap', target: 'user' }],
  [
    'an image',
    { type: 'user_image', imageUri: 'file:a', qiniuUrl: 'key', auditPending: true },
    { type: 'user_image', imageUri: 'key', qiniuUrl: 'key' },
  ],
  ['what has no form', transfer, { type: 'text', content: JSON.stringify(transfer) }],
])('sends %s of the user', (_, content, sent) => {
  const message = typeof content === 'string' ? userText('m', { content }) : saying(content);
  expect(canSyncMessage(message)).toBe(true);
  expect(convert(message)).toEqual({
    senderId: 'user',
    senderType: 'USER',
    clientMessageId: 'm',
    clientMessageTs: 1,
    content: sent,
  });
});

it('sends a quote as the id of its message', () => {
  const quoting = (id: string) =>
    convert(saying({ type: 'text', content: 'yes', quotedMessage: { id } }));
  expect(quoting('q')).toMatchObject({ quotedClientMessageId: 'q' });
  expect(quoting('q').content).toEqual({ type: 'text', content: 'yes' });
  expect(quoting('').quotedClientMessageId).toBeUndefined();
});

it('sends as a role only what the server knows of roles', () => {
  const role = { role: 'assistant' } as const;
  expect(convert(saying({ type: 'text', content: 'hi' }, role))).toMatchObject({
    senderId: 'bot-chat',
    senderType: 'BOT',
  });
  expect(() => convert(userText('m', { ...role, content: 'bare words' }))).toThrow(
    'Content is not a valid serverMsgSchemaType',
  );
  setContacts(() => []);
  expect(() => convert(saying({ type: 'text', content: 'hi' }, role))).toThrow(
    'Sender ID is required',
  );
});

it.each([
  ['local', saying({ type: 'text', content: 'a' }, { syncStatus: 'local' })],
  ['an image without its file', saying({ type: 'user_image', imageUri: 'file:a' })],
  ['a voice without its file', saying({ type: 'voice_message', content: 'a' })],
  ['bare words of a role', userText('m', { role: 'assistant' })],
])('holds back what is %s', (_, message) => {
  expect(canSyncMessage(message)).toBe(false);
});

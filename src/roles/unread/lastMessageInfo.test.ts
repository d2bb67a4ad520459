import { i18n } from '@/core/i18n';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { LocalMessage, MessageSenderType } from '@/model';
import { generateLastMessageInfo, getLastMessageInfo } from './lastMessageInfo';

const message = (
  role: MessageSenderType,
  content: object | string,
  createdAt = 1,
): LocalMessage => ({
  id: String(createdAt),
  role,
  content: typeof content === 'string' ? content : JSON.stringify(content),
  createdAt,
});

beforeAll(async () => {
  SyncStorage.setItem(STORAGE_KEYS.TASCAL_ID, 'linked');
  await i18n.changeLanguage('en');
});

const recalled = { type: 'recalled_message', originalType: 'text' };
const transfer = { type: 'transfer', amount: 100 };

it.each<[MessageSenderType, object | string, string]>([
  ['user', 'plain words', 'plain words'],
  ['user', '42', '42'],
  ['user', { type: 'text', content: '' }, 'ai 消息解析错误'],
  ['user', { type: 'user_voice', duration: 2.2 }, '[Voice] 3"'],
  ['user', { type: 'sticker', name: ' ' }, '[Sticker]'],
  ['user', { ...transfer, transferRoleId: 'me' }, 'You sent a transfer'],
  ['user', { ...transfer, transferRoleId: 'linked' }, 'You sent a transfer'],
  ['user', { ...transfer, transferRoleId: 'me', status: 'received' }, 'Received'],
  ['user', { type: 'call_record', status: 'connected', durationText: '00:05' }, 'Call time 00:05'],
  ['user', recalled, '(You recalled a message)'],
  ['assistant', recalled, '(Mei recalled a message)'],
  ['assistant', 'plain words', 'ai 消息解析错误'],
  ['assistant', { type: 'text', title: ' ', content: ' **bold** words ' }, 'bold words'],
  ['assistant', { type: 'text', title: 'News', content: 'words' }, 'News'],
  ['assistant', { type: 'voice_message', content: 'x' }, '[Voice] '],
  ['assistant', { ...transfer, receiverRoleId: 'me' }, 'Waiting for you to receive'],
  ['assistant', { ...transfer, receiverRoleId: 'other' }, 'Waiting to be received'],
  ['assistant', { type: 'tap', suffix: 'gently' }, '"Mei" nudged me gently'],
  ['assistant', { type: 'gift', giftAction: 'open' }, 'They opened Gift'],
  ['user', { type: 'gift', productCode: 'oath_ring', name: '誓约之戒' }, 'Promise Ring'],
  ['user', { type: 'gift', productCode: 'kite', name: 'Red Kite' }, 'Red Kite'],
  ['assistant', { type: 'change_status' }, 'ai 消息解析错误'],
  ['system', { type: 'text', content: 'x' }, 'ai 消息解析错误'],
])('previews a message of the %s with the content %j as %s', (role, content, preview) => {
  const info = generateLastMessageInfo(message(role, content), 'me', { name: 'Mei' });
  expect(info).toMatchObject({ lastMessage: preview, lastMessageRole: role, lastMessageTime: 1 });
});

it('skips messages that do not change the preview', () => {
  const messages = [
    message('assistant', { type: 'text', content: 'hello' }, 1),
    message('user', 'hi', 2),
    message('assistant', { type: 'sticker', name: 'cat' }, 3),
    message('assistant', 'a broken reply', 4),
    message('system', 'note', 5),
  ];
  expect(getLastMessageInfo(messages, { mode: 'both' })).toMatchObject({
    lastMsg: { lastMessage: 'hi' },
    lastAssistantMsg: { lastMessage: 'hello' },
  });
  expect(Object.keys(getLastMessageInfo(messages))).toEqual(['lastMsg']);
  expect(Object.keys(getLastMessageInfo(messages, { mode: 'assistant' }))).toEqual([
    'lastAssistantMsg',
  ]);
});

it('returns a text for an empty chat', () => {
  const empty = {
    lastMessage: 'No messages yet',
    lastMessageRole: 'assistant',
    lastMessageType: 'text_empty',
  };
  expect(getLastMessageInfo([message('system', 'note')], { mode: 'both' })).toEqual({
    lastMsg: empty,
    lastAssistantMsg: empty,
  });
});

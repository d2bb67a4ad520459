import { i18n } from '@/core/i18n';
import { settings } from '@/platform/settings';
import { buildQuotedMessage } from './buildQuotedMessage';

const quote = (content: unknown, changes: object = {}) =>
  buildQuotedMessage({
    chatId: 'chat',
    message: {
      id: 'm',
      role: 'user',
      createdAt: 1,
      content: typeof content === 'string' ? content : JSON.stringify(content),
      ...changes,
    },
    findSticker: ({ name }) => ({ image: `catalogue/${name}` }),
  });

const t = (key: string): string => i18n.t(key);
const long = 'x'.repeat(100);
const stored = (key: string) => settings.storageUrl + key;

it.each([
  ['typed text', long, { type: 'text', previewText: 'x'.repeat(60) }],
  ['a typed number', '42', { type: 'text', previewText: '42' }],
  ['a text', { type: 'text', content: 'hi' }, { previewText: 'hi' }],
  [
    'a sticker from the catalogue',
    { type: 'sticker', id: 's', name: ' cat ' },
    { previewText: t('[表情]') + ' cat', stickerId: 's', imageUri: 'catalogue/cat' },
  ],
  [
    'an uploaded image',
    { type: 'user_image', qiniuUrl: 'key', imageUri: 'file:a', completion: ' a dog ' },
    { previewText: t('[图片]') + ' a dog', imageUri: stored('key') },
  ],
  [
    'a recording',
    { type: 'user_voice', url: 'file:a', qiniuUrl: '/key', duration: 3.2, completion: 'hi' },
    { previewText: t('[语音]') + ' hi', audioUri: settings.mediaUrl + 'key', duration: 3.2 },
  ],
  [
    'a recording that is not ready',
    { type: 'user_voice', url: 'file:a', completion: 'hi' },
    { previewText: t('[语音]'), audioUri: 'file:a' },
  ],
  [
    "a role's voice",
    { type: 'voice_message', remoteUrl: 'https://a/b', duration: 1, content: 'hi' },
    { previewText: t('[语音]') + ' hi', audioUri: 'https://a/b' },
  ],
  ['a transfer', { type: 'transfer', note: ' tea ' }, { previewText: t('[转账]') + ' tea' }],
  ['a transfer without note', { type: 'transfer', amount: 1 }, { previewText: t('[转账]') }],
  ['a red packet', { type: 'red_packet', blessing: 'luck' }, { previewText: t('[红包]') + 'luck' }],
  [
    'a gift',
    { type: 'gift', giftId: '4', name: 'Ring', giftAction: 'odd' },
    { previewText: t('[礼物]') + ' Ring', giftCode: '4', giftAction: 'send' },
  ],
  ['other content', { type: 'tap', suffix: 'a' }, { type: 'tap', previewText: t('[消息]') }],
  ['invalid fields', { type: 'transfer', note: 5 }, { previewText: t('[转账]') }],
])('quotes %s', (_, content, expected) => {
  expect(quote(content)).toMatchObject(expected);
});

it('does not quote the content of a recalled message', () => {
  const image = { type: 'user_image', imageUri: 'file:a' };
  expect(quote(image, { isRecalled: true })).toEqual({
    id: 'm',
    role: 'user',
    type: 'user_image',
    senderName: t('我'),
    senderId: '',
    previewText: t('[已撤回]'),
  });
});

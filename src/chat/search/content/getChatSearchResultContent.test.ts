import { i18n } from '@/core/i18n';
import type { LocalMessage } from '@/model';
import { getChatSearchResultContent, getGroupChatSearchSender } from './getChatSearchResultContent';

const message = (content: unknown, role: LocalMessage['role'] = 'user'): LocalMessage => ({
  id: 'm',
  role,
  content: typeof content === 'string' ? content : JSON.stringify(content),
  createdAt: 1,
});

const voice = { duration: 3, completion: ' words ', content: 'words' };

test.each([
  [' hello ', { kind: 'text', text: 'hello' }],
  ['42', { kind: 'text', text: '42' }],
  [{ type: 'format_error', content: 'half' }, { text: 'half' }],
  [{ type: 'gift', name: 'Rose', message: 'For you' }, { text: 'Rose For you' }],
  [{ type: 'transfer', amount: 1, note: 'Noodles' }, { text: 'Noodles' }],
  [
    { type: 'user_image', qiniuUrl: 'a.png', imageUri: 'file:a', completion: 'A cat' },
    { kind: 'image', text: 'A cat', qiniuKey: 'a.png' },
  ],
  [
    { type: 'user_image', imageUri: 'file:a' },
    { kind: 'image', uri: 'file:a' },
  ],
  [
    { type: 'user_voice', url: 'file:a', qiniuUrl: 'a.wav', ...voice },
    { kind: 'voice', text: 'words', qiniuKey: 'a.wav', duration: 3 },
  ],
  [
    { type: 'voice_message', url: 'file:a', remoteUrl: 'a.wav', ...voice },
    { kind: 'voice', text: 'words', uri: 'file:a', duration: 3 },
  ],
])('converts %j to a search result', (content, shown) => {
  expect(getChatSearchResultContent(message(content), 'me')).toMatchObject(shown);
});

it('shows the preview of messages without text', () => {
  const blank = getChatSearchResultContent(message({ type: 'transfer', status: 'received' }), 'me');
  expect(blank.text).toBe(i18n.t('已接收'));
});

it.each(['zh-TW', 'en', 'ind', 'ja', 'ko'])(
  'the preview of stickers contains the word "sticker" in %s',
  (language) => {
    const t = i18n.getFixedT(language);
    const word = t('[表情]').replace(/[[\]]/g, '');
    expect(t('[表情] {{name}}', { name: 'Sleepy' })).toContain(word);
  },
);

it('reads the sender of a group message', () => {
  const content = { type: 'text', content: 'Hi', groupSenderId: 'noa', groupSenderAvatar: 7 };
  expect(getGroupChatSearchSender(message(content))).toEqual({ id: 'noa', avatar: 7 });
  expect(getGroupChatSearchSender(message('Hi'))).toEqual({});
});

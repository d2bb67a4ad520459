import { i18n } from '@/core/i18n';
import type { ChatGroup } from '@/model';
import { formatGroupPreview } from './formatGroupPreview';

beforeAll(() => i18n.changeLanguage('en'));

test.each<[Partial<ChatGroup>, string]>([
  [{}, 'No messages yet'],
  [{ lastMessage: '[贴纸]' }, '[Sticker]'],
  [{ lastMessage: '我拍了拍"Mika"' }, 'I nudged "Mika"'],
  [{ lastMessage: '我拍了拍"Mika" on the nose' }, 'I nudged "Mika" on the nose'],
  [
    {
      lastMessageI18n: {
        key: '我拍了拍"{{name}}"{{suffix}}',
        params: { name: 'Mia', suffix: 'on the nose' },
      },
    },
    'I nudged "Mia" on the nose',
  ],
  [{ lastMessage: '我发送了一个表情包 cat ' }, '[Sticker] cat'],
  [{ lastMessage: '我发送了一个表情包  ' }, '[Sticker]'],
  [{ lastMessage: 'Mika: 我拍了拍' }, 'Mika: 我拍了拍'],
  [{ lastMessageI18n: { key: '[表情] {{name}}', params: { name: 'cat' } } }, '[Sticker] cat'],
])('%j is shown as "%s"', (preview, text) => {
  expect(formatGroupPreview(preview as ChatGroup, i18n.t)).toBe(text);
});

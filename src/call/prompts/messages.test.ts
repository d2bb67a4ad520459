import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { MessageSenderType } from '@/model';
import { formatMessageContent } from './formatMessageContent';
import { formatRecentMessagesForOpening } from './formatRecentMessagesForOpening';

jest.mock('expo-localization', () => ({ getLocales: () => [{ regionCode: 'TW' }] }));

beforeAll(() => SyncStorage.setItem(STORAGE_KEYS.TASCAL_ID, 'linked-account'));

const names = { selfName: 'Noa', peerName: 'Lin', peerId: 'me' };
const transfer = { type: 'transfer', amount: 1250, note: ' Tea ' };
const money = 'NT$12.50（TWD）';
const packet = { type: 'red_packet', amount: 66, redPacketName: 'Luck' };
const call = { type: 'call_record', status: 'connected' };

it.each<[MessageSenderType, object | string, string, string]>([
  ['user', ' Hi ', 'Lin: Hi', 'Hi'],
  ['user', '42', 'Lin: 42', '42'],
  ['assistant', { type: 'text', content: ' Hello ' }, 'Noa: Hello', 'Hello'],
  ['assistant', { type: 'text', content: 7 }, '', ''],
  ['assistant', { type: 'voice_message' }, 'Noa傳了一則語音訊息', '[語音訊息]'],
  [
    'user',
    { type: 'user_voice', content: ' ', completion: 'Hey' },
    'Lin傳了一則語音訊息，內容是「Hey」',
    '[語音] Hey',
  ],
  ['user', { type: 'user_image' }, 'Lin傳了一張圖片', '[圖片]'],
  ['user', { type: 'sticker', name: 'Wave' }, 'Lin傳了一張貼圖：Wave', '[貼圖] Wave'],
  [
    'assistant',
    { ...transfer, transferRoleId: 'noa' },
    `Noa發起了一筆轉帳，金額為 ${money}，備註是「Tea」`,
    `[發起轉帳] 金額 ${money}，備註「Tea」`,
  ],
  ['assistant', { type: 'transfer', transferRoleId: 'me' }, 'Noa收到了一筆轉帳', '[收到轉帳]'],
  [
    'user',
    { type: 'transfer', transferRoleId: 'noa-on-the-server' },
    'Lin收到了一筆轉帳',
    '[收到轉帳]',
  ],
  [
    'user',
    { type: 'transfer', transferRoleId: 'linked-account' },
    'Lin發起了一筆轉帳',
    '[發起轉帳]',
  ],
  [
    'assistant',
    { ...packet, blessing: 'Be well' },
    'Noa傳了一個紅包，金額為 66 Pirra，祝福語是「Be well」',
    '[紅包] 金額 66 Pirra，祝福語「Be well」',
  ],
  [
    'assistant',
    { ...packet, amount: '66' },
    'Noa傳了一個紅包，名稱是「Luck」',
    '[紅包] 名稱「Luck」',
  ],
  ['user', call, 'Lin和對方通過電話', '[通話記錄]'],
  [
    'user',
    { ...call, durationText: '01:05' },
    'Lin和對方通過電話，通話時間為 01:05',
    '[通話記錄] 通話時間 01:05',
  ],
  ['user', { ...call, status: 'cancelled' }, 'Lin撥了一通電話，但已取消', '[已取消的電話]'],
  ['assistant', { type: 'pat_user' }, 'Noa拍了拍對方', '[拍一拍]'],
  ['user', { type: 'tap', suffix: 'arm' }, 'Lin拍了拍 arm', '[拍一拍]對方的 arm'],
  ['user', { type: 'gift', message: 'For you' }, '', ''],
])('%s %j', (role, value, line, note) => {
  const content = typeof value === 'string' ? value : JSON.stringify(value);
  const message = { role, content };
  expect(formatRecentMessagesForOpening([message], names)).toBe(line);
  expect(formatMessageContent(message, names)).toBe(note);
});

it('writes one line for each message, with default names for the speakers', () => {
  const said = [
    { role: 'user', content: 'Hi' },
    { role: 'user', content: ' ' },
    { role: 'assistant', content: 'Hello' },
  ] as const;
  expect(formatRecentMessagesForOpening(said, {})).toBe('對方: Hi\n你: Hello');
});

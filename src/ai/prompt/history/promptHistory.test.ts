import type { LocalMessage } from '@/model';
import { formatPromptHistoryContent } from './formatPromptHistoryContent';
import { GIFT_REACTION_HINT } from './giftDescriptions';
import { buildPromptHistoryLines, buildPromptHistoryMessages } from './promptHistory';
import { getSegmentedHistoryWindowLength } from './segmentedWindow';

const message = (role: LocalMessage['role'], action: object | string): LocalMessage => ({
  id: 'm',
  role,
  content: typeof action === 'string' ? action : JSON.stringify(action),
  createdAt: 1,
});
const quote = (extra: object) => ({
  type: 'text',
  content: '好',
  quotedMessage: { senderName: '小明', previewText: 'a\nb」c]', ...extra },
});

it.each([
  [{ type: 'sticker' }, '[貼圖：貼圖]'],
  [{ type: 'change_status', status_content: ' ' }, '（更新了狀態）'],
  [{ type: 'transfer', amount: 8800 }, '（轉帳，金額：¥88.00（CNY），備註：無備註，狀態：未知）'],
  [
    { type: 'red_packet', amount: 5 },
    '（紅包，名稱：未命名，金額：5 Pirra，祝福語：無祝福語，狀態：未知）',
  ],
  [{ type: 'user_image', completion: '一隻貓' }, '一隻貓'],
  [{ type: 'dance' }, '（dance）'],
  [[{ type: 'text', content: 'a' }, { type: 'ban' }], 'a；（封鎖了對方）'],
  [quote({ role: 'assistant' }), '[引用你的訊息：「a b\\」c\\]」]好'],
  [quote({ role: 'user', contentUnavailable: true }), '[引用小明的訊息：「a b\\」c\\]」]好'],
  [quote({ previewText: '' }), '好'],
])('formats %j', (action, text) => {
  expect(formatPromptHistoryContent(JSON.stringify(action), 'CNY')).toBe(text);
});

it('combines consecutive gifts, and asks for a reaction if the role has not replied yet', () => {
  const gift = (name: string, quantity: number, price?: number, note = '') =>
    message('user', { type: 'gift', name, quantity, price, message: note });
  const gifts = [
    gift('玫瑰', 1, 10, '世界中の素敵なことがあなたに訪れますように~'),
    gift('玫瑰', 2, undefined, '送你'),
    gift('蛋糕', 1, 20, '送你'),
    gift('蛋糕', 1, 30),
  ];
  const line = '（禮物：玫瑰 x3（单价 10 pirra）、蛋糕 x2，留言：送你）';
  expect(buildPromptHistoryMessages(gifts)).toEqual([
    { role: 'user', content: line + GIFT_REACTION_HINT },
  ]);
  expect(buildPromptHistoryMessages([...gifts, message('assistant', '謝謝')])).toEqual([
    { role: 'user', content: line },
    { role: 'assistant', content: '謝謝' },
  ]);
});

it('names the speakers of messages, but not of events', () => {
  const history = [
    message('system', 'note'),
    message('user', '在嗎'),
    message('assistant', '（你好像不在）'),
    message('assistant', { type: 'text', content: '在' }),
  ];
  expect(buildPromptHistoryLines(history, '小明')).toEqual([
    '- 使用者：在嗎',
    '- （你好像不在）',
    '- 小明：在',
  ]);
});

it.each([
  [10, [19, 20, 29, 30], [19, 10, 19, 10]],
  [0, [10, 11], [10, 1]],
  [29, [29, 30, 31], [29, 29, 29]],
  [100, [30, 31, 40], [30, 30, 30]],
])(
  'with a memory of %i messages, includes of %j messages the last %j',
  (memoryCount, totals, lengths) => {
    const shown = totals.map((total) => getSegmentedHistoryWindowLength(total, memoryCount));
    expect(shown).toEqual(lengths);
  },
);

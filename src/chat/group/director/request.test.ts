import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { setContacts } from '@/core/state';
import type { Contact, LocalMessage, QuotedMessage } from '@/model';
import { buildGroupMemoryContext } from '../memories';
import { buildGroupDirectorRequestMessages } from './buildGroupDirectorRequestMessages';
import { buildGroupDirectorContext, toGroupDirectorContextMessage } from './historyLines';

const members = [
  { roleId: 'mio', name: 'Mio' },
  { roleId: 'shen', name: '林深' },
  { roleId: 'gone', name: '阿澤' },
];

beforeEach(() => {
  jest.useFakeTimers({ now: new Date(2026, 0, 4, 21, 5, 7) });
  setContacts(() => [
    { id: 'shen', name: '林深', speakingStyle: '話少', aiPersona: '花店\n\n老闆' } as Contact,
    {
      id: 'mio',
      name: 'Mio',
      languageCode: 'ja',
      disableActionDescription: true,
      groupBriefCard: ' 愛逞強，\n  口頭禪是「別誤會」 ',
    } as Contact,
  ]);
});
afterEach(() => jest.useRealTimers());

let count = 0;
const says = (role: LocalMessage['role'], action: object | string): LocalMessage => ({
  id: `m${++count}`,
  role,
  content: typeof action === 'string' ? action : JSON.stringify(action),
  createdAt: count,
});
const text = (content: string, more = {}) => ({ type: 'text', content, ...more });

test('a whole request', () => {
  const context = [
    ...buildGroupMemoryContext({
      memorySyncEnabled: true,
      memoryExtraction: { groupMemoryList: ['使用者對花生過敏', ' '] },
    }),
    ...buildGroupDirectorContext(
      [
        says('system', { type: 'group_hint', key: 'x', params: { names: ['Mio'] } }),
        says('user', text('早安')),
        says('assistant', text('早。', { groupSenderId: 'shen', groupSenderName: '林深' })),
        says('user', text('@Mio 睡醒了嗎')),
        says('user', { type: 'sticker', id: 's', name: '偷看' }),
        says('assistant', text('還沒', { groupSenderId: 'mio', groupSenderName: 'Mio' })),
      ],
      10,
      members.map(({ name }) => name),
    ),
  ];
  const told = buildGroupDirectorRequestMessages({ members, context, enableMemories: true })
    .map(({ role, content }) => `━━━ ${role}\n${content}\n`)
    .join('\n');
  // To update the file, run `UPDATE_PROMPTS=1 npx jest src/chat/group/director`.
  const file = join(__dirname, 'request.txt');
  if (process.env.UPDATE_PROMPTS) writeFileSync(file, told);
  expect(told).toBe(readFileSync(file, 'utf8'));
});

test('the request mentions neither memories nor a history if there are none', () => {
  const context = [{ role: 'user' as const, content: '使用者：嗨' }];
  const request = buildGroupDirectorRequestMessages({ members, context });
  expect(request).toHaveLength(3);
  expect(request[1]!.content).toMatch(/^<CURRENT_TURN>\n.+\n- 使用者：嗨\n<\/CURRENT_TURN>$/);
  expect(JSON.stringify(request)).not.toMatch(/memor/);

  const later = { members, context, enableMemories: true, extractMemories: false };
  expect(buildGroupDirectorRequestMessages(later).at(-1)!.content).toContain('memory_policy: skip');
});

test('without a message of the user, everything is history', () => {
  const context = [{ role: 'assistant' as const, content: 'Mio：有人嗎' }];
  const [, history, ...rest] = buildGroupDirectorRequestMessages({ members, context });
  expect(history!.content).toContain('【最近的群聊記錄】\n- Mio：有人嗎\n\n');
  expect(rest).toHaveLength(1);
});

const quote = (fields: Partial<QuotedMessage>) => ({
  quotedMessage: { previewText: '明天\n見', senderName: '小雨', role: 'user', ...fields },
});

test.each<[string, LocalMessage['role'], object | string, string | undefined]>([
  ['plain text', 'user', ' 嗨 ', '使用者：嗨'],
  ['plain text of a role', 'assistant', '嗨', '嗨'],
  ['JSON that the user has typed', 'user', '{"a":1}', '使用者：{"a":1}'],
  ['a role without a name', 'assistant', text('嗨', { groupSenderName: ' ' }), '角色：嗨'],
  [
    'a voice message of a role',
    'assistant',
    { type: 'voice_message', content: '嗯', groupSenderName: 'Mio' },
    'Mio：嗯',
  ],
  [
    'several mentions',
    'user',
    text('@林深 @Mio @所有人 來'),
    '使用者：[@林深、Mio] @林深 @Mio @所有人 來',
  ],
  [
    'a quote of the user’s own message',
    'user',
    text('好', quote({})),
    '使用者：[引用自己的訊息：「明天 見」]好',
  ],
  [
    'a mention in a quote is ignored',
    'user',
    text('好', quote({ role: 'assistant', senderName: 'Mio', previewText: '@林深 走' })),
    '使用者：[引用Mio的訊息：「@林深 走」]好',
  ],
  [
    'a nudge',
    'user',
    { type: 'tap', groupTargetName: 'Mio', suffix: '的頭' },
    '使用者：我拍了拍「Mio」的頭',
  ],
  ['a nudge without a target', 'user', { type: 'tap' }, '使用者：我拍了拍「某位角色」'],
  ['a sticker without a name', 'user', { type: 'sticker', name: ' ' }, '使用者：我傳了一張貼圖'],
  ['an image', 'user', { type: 'user_image', completion: ' 一隻貓 ' }, '使用者：[圖片] 一隻貓'],
  [
    'an image that is not recognized yet',
    'user',
    { type: 'user_image', status: 'recognizing' },
    '使用者：[圖片]',
  ],
  ['a recording', 'user', { type: 'user_voice', completion: '晚安' }, '使用者：[語音] 晚安'],
  ['a gift', 'user', { type: 'gift', message: '給你' }, undefined],
  ['a transfer', 'user', { type: 'transfer', amount: 100, note: '飯錢' }, undefined],
  ['a system message', 'system', text('嗨'), undefined],
])('history line: %s', (_, role, action, line) => {
  const names = members.map(({ name }) => name);
  expect(toGroupDirectorContextMessage(says(role, action), names)?.content).toBe(line);
});

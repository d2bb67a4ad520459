import { logger } from '@/core/diagnostics';
import { removeThinking } from '@/model/content/removeThinking';
import { parseGroupChatReply } from './parseGroupChatReply';

jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
}));
const warning = jest.mocked(logger.warning);
beforeEach(() => warning.mockClear());

const members = [
  { roleId: 'id-mio', name: 'Mio' },
  { roleId: 'id-shen', name: '林深' },
  { roleId: 'id-a', name: '雙子' },
  { roleId: 'id-b', name: '雙子 ' },
  { roleId: 'id-ray', name: '[Ray]' },
];
const turn = (speakerId: string, ...sentences: string[]) =>
  `<turn speakerId="${speakerId}">${sentences.map((s) => `<sentence>${s}</sentence>`).join('')}</turn>`;

const read = (reply: string, extract = true) =>
  parseGroupChatReply(removeThinking(reply), members, extract).turns.map(
    ({ speakerId, sentences }) => `${speakerId}: ${sentences.join(' | ')}`,
  );

test.each<[string, string, string[]]>([
  [
    'XML in a code block, between other text',
    `好的：\n\`\`\`xml\n<response>${turn('r2', ' 早 \n  安 ', ' ', '&amp;lt;3')}</response>\n\`\`\`\n以上`,
    ['id-shen: 早 安 | &lt;3'],
  ],
  [
    'other quotes and attributes',
    `<turn order='1' speakerId='r1' x="y"><sentence lang="zh">嗨</sentence></turn>`,
    ['id-mio: 嗨'],
  ],
  [
    'an unclosed turn',
    `<turn speakerId="r1"><sentence>我</sentence>${turn('r2', '你')}`,
    ['id-mio: 我', 'id-shen: 你'],
  ],
  [
    'unclosed sentences, and a sentence without tags',
    `<turn speakerId="r1"><sentence>我<sentence>你</sentence></turn><turn speakerId="r2"> 他 </turn>`,
    ['id-mio: 我 | 你', 'id-shen: 他'],
  ],
  [
    'a turn with a "<" or other tags instead of sentences',
    `<turn speakerId="r1">I <3 cake</turn><turn speakerId="r2"><p>Me</p> &lt;b></turn>`,
    ['id-mio: I <3 cake', 'id-shen: Me <b>'],
  ],
  ['incomplete XML', `<turn speakerId="r1"><sentence>我</sentence><sentence>你`, ['id-mio: 我']],
  [
    'lines in the format of the history',
    `好的：\n- Mio：嗨\n 早安\n- 林深：你好\n- 使用者：大家好\n呀\nMio: 3：0`,
    ['id-mio: 嗨 | 早安', 'id-shen: 你好', 'id-mio: 3：0'],
  ],
  [
    'the format of the history, with quotes, mentions and memories',
    `<response>\n- 使用者：[@Mio] 早\n- Mio：[引用自己的訊息：「早」]嗨\n- 林深（r2）：好
    <memories>\n<memory speakerId="r1">使用者對花生過敏</memory>\n</memories>\n</response>`,
    ['id-mio: 嗨', 'id-shen: 好'],
  ],
  [
    'the format of the history mixed with XML',
    `Mio：<sentence>嗨</sentence><sentence>早</sentence>
    <memories><memory speakerId="r1">使用者對花生過敏</memory></memories>`,
    ['id-mio: 嗨 | 早'],
  ],
  [
    'lines with formatted names',
    '**Mio:** 嗨\n**林深**： *微笑* 你好\n* Mio: *點頭*\n2. [林深]: 好\n• Mio（笑）：呀',
    ['id-mio: 嗨', 'id-shen: *微笑* 你好', 'id-mio: *點頭*', 'id-shen: 好', 'id-mio: 呀'],
  ],
  [
    'names that contain brackets or begin a sentence',
    '[Ray]: 嗨\nMio：好\nMio（笑）說：早\n<嘆氣>',
    ['id-ray: 嗨', 'id-mio: 好 | Mio（笑）說：早 | <嘆氣>'],
  ],
  [
    'a reply that repeats itself and is incomplete',
    `${turn('r1', '嗨')}${turn('r2', '好', '早')}`.repeat(2).slice(0, -20),
    ['id-mio: 嗨', 'id-shen: 好 | 早'],
  ],
  [
    'other names for the speaker attribute',
    `<turn speaker_id="r1">嗨</turn><turn speaker="林深">好</turn>`,
    ['id-mio: 嗨', 'id-shen: 好'],
  ],
  [
    'other names for the speaker field in JSON',
    '[{"speaker":"r1","text":"嗨"},{"name":"林深","text":"好"}]',
    ['id-mio: 嗨', 'id-shen: 好'],
  ],
  [
    'role ids and names as speakers',
    turn('id-mio', '1') + turn('林深', '2'),
    ['id-mio: 1', 'id-shen: 2'],
  ],
  ['JSON', '{"turns":[{"speakerId":"r1","sentences":["嗨",3," "]},null]}', ['id-mio: 嗨']],
  [
    'incomplete JSON',
    '{"turns":[{"speakerId":"r1","sentences":["嗨"]},{"speakerId":"r2","sentences":["你',
    ['id-mio: 嗨'],
  ],
  [
    'JSON with unescaped quotes, followed by another turn',
    '{"turns":[{"speakerId":"r1","sentences":["他說"好"了"]},{"speakerId":"r2","sentences":["嗨"]}]}',
    ['id-mio: 他說"好"了', 'id-shen: 嗨'],
  ],
  [
    'JSON with other names for the sentences',
    '[{"speakerId":"r1","content":"嗨"},{"speakerId":"r2","text":["你","好"]}]',
    ['id-mio: 嗨', 'id-shen: 你 | 好'],
  ],
  [
    'JSON nested in another object',
    '{"response":{"turns":[{"speakerId":"r1","sentences":[{"sentence":"嗨"}]}]}}',
    ['id-mio: 嗨'],
  ],
  [
    'JSON in several pieces',
    '好的：\n{"turns":[{"speakerId":"r1","sentences":["嗨"]}]}\n{"speakerId":"r2","sentences":["好"]}',
    ['id-mio: 嗨', 'id-shen: 好'],
  ],
  [
    'JSON with the names of the XML tags',
    '{"response":{"turn":[{"speakerId":"r1","sentence":["嗨","呀"]}],"memories":{"memory":[{"speakerId":"r1","content":"怕黑"}]}}}',
    ['id-mio: 嗨 | 呀'],
  ],
  [
    'sentences that begin with the name of the speaker',
    turn('r1', '- Mio：嗨', '林深：好'),
    ['id-mio: 嗨 | 林深：好'],
  ],
  [
    'the text after the reasoning',
    `<think>Perhaps ${turn('r1', '不')}</think>${turn('r2', '好')}`,
    ['id-shen: 好'],
  ],
  ['plain text that begins with a bracket', '[笑] 大家好 <3', ['id-mio: [笑] 大家好 <3']],
  ['plain text', '```\n大家好\n 呀\n```', ['id-mio: 大家好 呀']],
])('reads %s', (_, reply, turns) => expect(read(reply)).toEqual(turns));

test('keeps six turns, not counting those of unknown speakers', () => {
  const strangers = ['R1', 'r1 ', '雙子', 'r9'].map((id) => turn(id, 'x')).join('');
  const eight = [1, 2, 3, 4, 5, 6, 7, 8].map((n) => turn('r1', `${n}`)).join('');
  expect(read(strangers + eight)).toEqual([1, 2, 3, 4, 5, 6].map((n) => `id-mio: ${n}`));
  expect(warning).toHaveBeenCalledTimes(4);
});

test.each<[string, string, string, RegExp]>([
  ['an empty reply', ' \n', 'empty', /^AI 回复出错$/],
  ['turns of unknown speakers', turn('r9', '嗨'), 'no_turns', /^AI 回复格式错误$/],
  [
    'turns of unknown speakers after other text',
    `好的 ${turn('r9', '嗨')}`,
    'no_turns',
    /^AI 回复格式错误$/,
  ],
  ['only memories', '<memory speakerId="r1">使用者對花生過敏</memory>', 'no_turns', /格式错误$/],
  ['no turns', '{"turns":[]}', 'no_turns', /格式错误$/],
  [
    'broken JSON after other text',
    'Sure [smiles] {"type": "text" "content": "嗨"',
    'unparsable',
    /^解析失败/,
  ],
  ['broken JSON', '{"secret": ', 'unparsable', /^解析失败: .+\n\n原始内容: \{"secret": $/],
])('fails on %s', (_, reply, kind, message) => {
  const failure = expect.objectContaining({ kind, message: expect.stringMatching(message) });
  expect(() => read(reply)).toThrow(failure as Error);
  expect(JSON.stringify(warning.mock.calls)).not.toMatch(/secret|嗨/);
});

test('returns requested memories, with names instead of short ids', () => {
  const reply = `${turn('r1', '嗨')}<memories>
    <memory speakerId="r1">短短五個字</memory>
    <memory speakerId="r2">Mio（r1）和 r2 約好去看海</memory>
    <memory speakerId="r7">不知道是誰該記住</memory>
  </memories>`;
  expect(parseGroupChatReply(reply, members, true).memories).toEqual([
    { speakerId: 'id-shen', content: 'Mio和 林深 約好去看海' },
  ]);
  expect(parseGroupChatReply(reply, members, false).memories).toEqual([]);
});

test.each([
  ' ',
  '*',
  '`',
  '"',
  '[',
  '{"',
  ':',
  '(r',
  '<turn ',
  '<turn speakerId="r1"',
  '<sentence ',
])('reads a reply quickly if the model repeats "%s"', (odd) => {
  const start = performance.now();
  for (const first of ['', 'Mio']) {
    const reply = `${first}${odd.repeat(20_000 / odd.length)}x`;
    try {
      parseGroupChatReply(reply, members, true);
    } catch {
      // Ignore errors: this test checks only the duration, and some of these replies are invalid on
      // purpose.
    }
  }
  expect(performance.now() - start).toBeLessThan(2000);
});

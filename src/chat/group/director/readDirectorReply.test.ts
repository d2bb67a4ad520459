import { logger } from '@/core/diagnostics';
import { withoutThinking } from '@/model/content/withoutThinking';
import { readDirectorReply } from './readDirectorReply';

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

/** "who: sentence | sentence" for each turn. */
const read = (reply: string, extract = true) =>
  readDirectorReply(withoutThinking(reply), members, extract).turns.map(
    ({ speakerId, sentences }) => `${speakerId}: ${sentences.join(' | ')}`,
  );

test.each<[string, string, string[]]>([
  [
    'XML in a fence, between other words',
    `好的：\n\`\`\`xml\n<response>${turn('r2', ' 早 \n  安 ', ' ', '&amp;lt;3')}</response>\n\`\`\`\n以上`,
    ['id-shen: 早 安 | &lt;3'],
  ],
  [
    'other quotes and attributes',
    `<turn order='1' speakerId='r1' x="y"><sentence lang="zh">嗨</sentence></turn>`,
    ['id-mio: 嗨'],
  ],
  [
    'a turn left open',
    `<turn speakerId="r1"><sentence>我</sentence>${turn('r2', '你')}`,
    ['id-mio: 我', 'id-shen: 你'],
  ],
  [
    'sentences left open, or without their markup',
    `<turn speakerId="r1"><sentence>我<sentence>你</sentence></turn><turn speakerId="r2"> 他 </turn>`,
    ['id-mio: 我 | 你', 'id-shen: 他'],
  ],
  [
    'a turn without sentences that holds a "<", or other markup',
    `<turn speakerId="r1">I <3 cake</turn><turn speakerId="r2"><p>Me</p> &lt;b></turn>`,
    ['id-mio: I <3 cake', 'id-shen: Me <b>'],
  ],
  [
    'XML that breaks off',
    `<turn speakerId="r1"><sentence>我</sentence><sentence>你`,
    ['id-mio: 我'],
  ],
  [
    'lines like those of the history',
    `好的：\n- Mio：嗨\n 早安\n- 林深：你好\n- 使用者：大家好\n呀\nMio: 3：0`,
    ['id-mio: 嗨 | 早安', 'id-shen: 你好', 'id-mio: 3：0'],
  ],
  [
    'the history with all that belongs to it',
    `<response>\n- 使用者：[@Mio] 早\n- Mio：[引用自己的訊息：「早」]嗨\n- 林深（r2）：好
    <memories>\n<memory speakerId="r1">使用者對花生過敏</memory>\n</memories>\n</response>`,
    ['id-mio: 嗨', 'id-shen: 好'],
  ],
  [
    'the history with marks of the asked form',
    `Mio：<sentence>嗨</sentence><sentence>早</sentence>
    <memories><memory speakerId="r1">使用者對花生過敏</memory></memories>`,
    ['id-mio: 嗨 | 早'],
  ],
  [
    'lines whose names are marked',
    '**Mio:** 嗨\n**林深**： *微笑* 你好\n* Mio: *點頭*\n2. [林深]: 好\n• Mio（笑）：呀',
    ['id-mio: 嗨', 'id-shen: *微笑* 你好', 'id-mio: *點頭*', 'id-shen: 好', 'id-mio: 呀'],
  ],
  [
    'names that have marks, or begin a sentence',
    '[Ray]: 嗨\nMio：好\nMio（笑）說：早\n<嘆氣>',
    ['id-ray: 嗨', 'id-mio: 好 | Mio（笑）說：早 | <嘆氣>'],
  ],
  [
    'what is written twice, but not to the end',
    `${turn('r1', '嗨')}${turn('r2', '好', '早')}`.repeat(2).slice(0, -20),
    ['id-mio: 嗨', 'id-shen: 好 | 早'],
  ],
  [
    'other names for the speaker',
    `<turn speaker_id="r1">嗨</turn><turn speaker="林深">好</turn>`,
    ['id-mio: 嗨', 'id-shen: 好'],
  ],
  [
    'the same in JSON',
    '[{"speaker":"r1","text":"嗨"},{"name":"林深","text":"好"}]',
    ['id-mio: 嗨', 'id-shen: 好'],
  ],
  ['ids and names', turn('id-mio', '1') + turn('林深', '2'), ['id-mio: 1', 'id-shen: 2']],
  ['JSON', '{"turns":[{"speakerId":"r1","sentences":["嗨",3," "]},null]}', ['id-mio: 嗨']],
  [
    'JSON that breaks off',
    '{"turns":[{"speakerId":"r1","sentences":["嗨"]},{"speakerId":"r2","sentences":["你',
    ['id-mio: 嗨'],
  ],
  [
    'JSON with bare quotes, and a turn after it',
    '{"turns":[{"speakerId":"r1","sentences":["他說"好"了"]},{"speakerId":"r2","sentences":["嗨"]}]}',
    ['id-mio: 他說"好"了', 'id-shen: 嗨'],
  ],
  [
    'JSON whose words have another name',
    '[{"speakerId":"r1","content":"嗨"},{"speakerId":"r2","text":["你","好"]}]',
    ['id-mio: 嗨', 'id-shen: 你 | 好'],
  ],
  [
    'JSON in one more object',
    '{"response":{"turns":[{"speakerId":"r1","sentences":[{"sentence":"嗨"}]}]}}',
    ['id-mio: 嗨'],
  ],
  [
    'JSON in several pieces',
    '好的：\n{"turns":[{"speakerId":"r1","sentences":["嗨"]}]}\n{"speakerId":"r2","sentences":["好"]}',
    ['id-mio: 嗨', 'id-shen: 好'],
  ],
  [
    'JSON with the names of the asked form',
    '{"response":{"turn":[{"speakerId":"r1","sentence":["嗨","呀"]}],"memories":{"memory":[{"speakerId":"r1","content":"怕黑"}]}}}',
    ['id-mio: 嗨 | 呀'],
  ],
  [
    'sentences that begin with who speaks',
    turn('r1', '- Mio：嗨', '林深：好'),
    ['id-mio: 嗨 | 林深：好'],
  ],
  [
    'what comes after thinking',
    `<think>Perhaps ${turn('r1', '不')}</think>${turn('r2', '好')}`,
    ['id-shen: 好'],
  ],
  ['speech that begins with a bracket', '[笑] 大家好 <3', ['id-mio: [笑] 大家好 <3']],
  ['plain words', '```\n大家好\n 呀\n```', ['id-mio: 大家好 呀']],
])('reads %s', (_, reply, turns) => expect(read(reply)).toEqual(turns));

test('keeps six turns, not counting those of nobody', () => {
  const strangers = ['R1', 'r1 ', '雙子', 'r9'].map((id) => turn(id, 'x')).join('');
  const eight = [1, 2, 3, 4, 5, 6, 7, 8].map((n) => turn('r1', `${n}`)).join('');
  expect(read(strangers + eight)).toEqual([1, 2, 3, 4, 5, 6].map((n) => `id-mio: ${n}`));
  expect(warning).toHaveBeenCalledTimes(4);
});

test.each<[string, string, string, RegExp]>([
  ['nothing', ' \n', 'empty', /^AI 回复出错$/],
  ['turns of nobody', turn('r9', '嗨'), 'no_turns', /^AI 回复格式错误$/],
  ['the same after a word', `好的 ${turn('r9', '嗨')}`, 'no_turns', /^AI 回复格式错误$/],
  ['only memories', '<memory speakerId="r1">使用者對花生過敏</memory>', 'no_turns', /格式错误$/],
  ['no turns', '{"turns":[]}', 'no_turns', /格式错误$/],
  ['JSON after words', 'Sure [smiles] {"type": "text" "content": "嗨"', 'unparsable', /^解析失败/],
  ['broken JSON', '{"secret": ', 'unparsable', /^解析失败: .+\n\n原始内容: \{"secret": $/],
])('fails on %s', (_, reply, kind, message) => {
  const failure = expect.objectContaining({ kind, message: expect.stringMatching(message) });
  expect(() => read(reply)).toThrow(failure as Error);
  expect(JSON.stringify(warning.mock.calls)).not.toMatch(/secret|嗨/);
});

test('gives the memories of a round that asked for them, with names for short ids', () => {
  const reply = `${turn('r1', '嗨')}<memories>
    <memory speakerId="r1">短短五個字</memory>
    <memory speakerId="r2">Mio（r1）和 r2 約好去看海</memory>
    <memory speakerId="r7">不知道是誰該記住</memory>
  </memories>`;
  expect(readDirectorReply(reply, members, true).memories).toEqual([
    { speakerId: 'id-shen', content: 'Mio和 林深 約好去看海' },
  ]);
  expect(readDirectorReply(reply, members, false).memories).toEqual([]);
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
])('is not held up by a model that repeats "%s"', (odd) => {
  const start = performance.now();
  for (const first of ['', 'Mio']) {
    const reply = `${first}${odd.repeat(20_000 / odd.length)}x`;
    try {
      readDirectorReply(reply, members, true);
    } catch {
      // Whether there is something to say in it does not matter here.
    }
  }
  expect(performance.now() - start).toBeLessThan(2000);
});

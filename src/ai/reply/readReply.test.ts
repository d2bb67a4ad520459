import { readReply, readStory } from './readReply';

const HI = { type: 'text', content: 'hi' };
const json = JSON.stringify;

const read = async (reply: string, isAsyncTurn = false) =>
  (await readReply(reply, { isAsyncTurn }))?.messages;

it.each<[string, object[], object[] | undefined]>([
  ['a number as words', [{ type: 'text', content: 42 }], [{ type: 'text', content: '42' }]],
  ['words under another name', [{ type: 'text', content: '', text_content: 'hi' }], [HI]],
  ['an invented kind beside words', [{ type: 'dance' }, HI], [HI]],
  [
    'numbers and truth values as texts',
    [
      { type: 'transfer', amount: '8.8', note: 5 },
      { type: 'change_status', status_content: 'out', leave: 'false' },
      { type: 'ban', offense_level: '9' },
    ],
    [
      { type: 'transfer', amount: 8.8, note: '5' },
      { type: 'change_status', status_content: 'out', leave: false },
      { type: 'ban', offense_level: 9 },
    ],
  ],
  [
    'a status without a word on leaving',
    [{ type: 'change_status', status_content: 'out' }],
    [{ type: 'change_status', status_content: 'out', leave: false }],
  ],
  ['an object as a status', [{ type: 'change_status', status_content: {}, leave: true }, HI], [HI]],
  [
    'a sticker by its id alone',
    [{ type: 'sticker', id: 7, image: null }],
    [{ type: 'sticker', id: '7', name: '' }],
  ],
  [
    'a list that was written as the words of a text',
    [{ type: 'text', content: json([HI, { type: 'tap', suffix: 'hat' }]) }],
    [HI, { type: 'tap', suffix: 'hat' }],
  ],
  [
    'words that only look like a list',
    [{ type: 'text', content: '[{smiles}] hi' }],
    [{ type: 'text', content: '[{smiles}] hi' }],
  ],
  ['a tap on the user', [{ type: 'pat_user' }], [{ type: 'pat_user' }]],
  ['blank words', [{ type: 'text', content: ' \n' }], undefined],
  ['marks without words', [HI, { type: 'text', content: '<br>' }], [HI]],
  ['words in another place', [{ type: 'text', text: 'hi' }], [HI]],
  [
    'a voice message, in which nothing is bold',
    [{ type: 'voice_message', content: 'So **late**', duration: 2 }],
    [{ type: 'voice_message', content: 'So late', duration: 2 }],
  ],
  [
    'marks that no bubble draws',
    [{ type: 'text', content: '# So\n**hi** <br>[me](https://a.b) *waves*\n```js\n2**3**4\n```' }],
    [{ type: 'text', content: 'So\n**hi** \nme (https://a.b) *waves*\n2**3**4' }],
  ],
  [
    'lines like those by which prompts tell of stickers and taps',
    [
      { type: 'text', content: 'hi\n[貼圖：晚安]\n(你拍了拍对方的頭)' },
      { type: 'text', content: '(你发送了一个红包，红包金额为：66 Pirra)' },
      { type: 'text', content: '（你看，下雨了）' },
    ],
    [
      HI,
      { type: 'sticker', id: '', name: '晚安' },
      { type: 'tap', suffix: '的頭' },
      { type: 'text', content: '（你看，下雨了）' },
    ],
  ],
  ['a red packet, which only campaigns give', [{ type: 'red_packet', amount: 5 }], undefined],
  ['a transfer without an amount', [{ type: 'transfer', amount: 'a lot' }], undefined],
])('reads %s', async (_, actions, expected) => {
  expect(await read(json(actions))).toEqual(expected);
});

it.each([
  ['$8.5', 8.5],
  ['1,000', 1000],
  ['1，000元', 1000],
  ['¥1,234,567.50', 1_234_567.5],
  ['1,5', undefined],
  ['0,500', undefined],
  ['1,000 or 2,000', undefined],
])('reads "%s" as the amount %s', async (amount, expected) => {
  const [transfer] = (await read(json([{ type: 'transfer', amount }]))) ?? [];
  expect(transfer?.amount).toBe(expected);
});

const LIST = json([HI]);
const WHOLE = json({ messages: [HI], thoughts: [{ type: 'create_memory' }], reflection: [] });

it.each([
  ['words alone', 'See you at 8 - "promise" [smiles]', 'See you at 8 - "promise" [smiles]'],
  [
    'a list among other words',
    `Sure, here it is:\n\`\`\`json\n${LIST}\n\`\`\`\nAnything else?`,
    'hi',
  ],
  ['texts alone', '["hi"]', 'hi'],
  ['a list under another name', `{"response":${LIST}}`, 'hi'],
  ['words under a name', '{"role":"assistant","content":"hi"}', 'hi'],
  [
    'what comes after thinking',
    `<thinking>[{"type":"text","content":"no"}]</thinking>${LIST}`,
    'hi',
  ],
  ['nothing but thinking', '<think>She is sad, and', undefined],
  ['marks of a turn', '<|im_start|>assistant\nhi<|im_end|>\n<|im_start|>user\nho', 'hi'],
  ['a list cut off', '[{"type":"text","content":"hi"},{"type":"text","content":"I th', 'hi'],
  ['the only words, cut off', '[{"type":"text","content":"I th', 'I th'],
  ['an empty list', '```json\n[]\n```', undefined],
  ['null', 'null', undefined],
  ['a page of something between', '<html>502 Bad Gateway</html>', undefined],
])('takes from %s what is said', async (_, reply, words) => {
  for (const isAsyncTurn of [false, true]) {
    const said = await readReply(reply, { isAsyncTurn });
    expect(said?.messages.map(({ content }) => content)).toEqual(words && [words]);
  }
});

it('reads the thoughts too, whatever stands around them', async () => {
  expect(await readReply(`Here:\n${WHOLE}`, { isAsyncTurn: true })).toEqual(JSON.parse(WHOLE));
});

it.each([
  ['mends it', WHOLE, ['hi']],
  ['answers with nonsense', '[{"type":"dance"}]', undefined],
  ['refuses', "I'm sorry, but I can't help with that.", undefined],
])('has a model mend what says nothing, once, which %s', async (_, mended, words) => {
  const repair = jest.fn(async () => mended);
  const reply = await readReply('[{"type":"dance"}]', { isAsyncTurn: true, repair });
  expect(reply?.messages.map(({ content }) => content)).toEqual(words);
  expect(repair.mock.calls).toEqual([['async-object']]);
});

it('has nothing mended where nothing is', async () => {
  const repair = jest.fn();
  await readReply('[]', { repair });
  expect(repair).not.toHaveBeenCalled();
});

it('tells a story without what a model puts around it', () => {
  const parts = [HI, { type: 'text', content: '**ho**' }];
  expect(readStory(`<think>Hm.</think>\n${json(parts)}`)).toBe('hi\n\n**ho**');
  const story = '{Scene: the harbour}\n\n“Hm,” she says.';
  expect(readStory(story)).toBe(story);
});

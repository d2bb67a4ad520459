import { readReply } from './readReply';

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
  ['words in the wrong place', [{ type: 'text', text: 'hi' }], undefined],
  ['a red packet, which only campaigns give', [{ type: 'red_packet', amount: 5 }], undefined],
  ['a transfer without an amount', [{ type: 'transfer', amount: 'a lot' }], undefined],
])('reads %s', async (_, actions, expected) => {
  expect(await read(json(actions))).toEqual(expected);
});

it.each([
  ['See you at 8 - "promise" [smiles]', 'See you at 8 - "promise" [smiles]'],
  ['["hi"]', undefined],
  ['null', undefined],
  ['<html>502 Bad Gateway</html>', undefined],
])('takes words without any form for what they are: %s', async (reply, words) => {
  expect((await read(reply))?.[0]?.content).toBe(words);
});

const wrap = (value: unknown) => `Sure, here it is:\n\`\`\`json\n${json(value)}\n\`\`\``;

it('reads what a talkative model wraps up, also after it was asked to mend it', async () => {
  expect(await read(wrap([HI]))).toEqual([HI]);
  const thoughtful = { messages: [HI], thoughts: [{ type: 'create_memory' }], reflection: [] };
  const repair = jest.fn(async () => wrap(thoughtful));
  expect(await readReply(wrap(thoughtful), { isAsyncTurn: true, repair })).toEqual(thoughtful);
  expect(repair.mock.calls).toEqual([['async-object']]);
});

it('has a reply mended once', async () => {
  const repair = jest.fn(async () => '[{"type":"dance"}]');
  expect(await readReply('[{"type":"text","text":"hi"}]', { repair })).toBeUndefined();
  expect(repair.mock.calls).toEqual([['action-array']]);
});

it.each([
  ['answers with nonsense', async () => '{}'],
  ['fails', () => Promise.reject(new Error('Down'))],
])('takes plain words for what they are when the mending %s', async (_, repair) => {
  const read = readReply('Good morning', { isAsyncTurn: true, repair });
  await expect(read).resolves.toMatchObject({
    messages: [{ type: 'text', content: 'Good morning' }],
  });
});

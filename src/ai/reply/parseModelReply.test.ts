import type { z } from 'zod';
import { MESSAGE_ACTION_TYPES, promptActionSchema } from '@/model';
import { removeThinking } from '@/model/content/removeThinking';
import { aiFixJson } from './aiFixJson';
import { extractStoryModeReplyText } from './extractStoryModeReplyText';
import { parseModelReply } from './parseModelReply';

const HI = { type: 'text', content: 'hi' };
const json = JSON.stringify;

const read = async (reply: string) => (await parseModelReply(reply))?.messages;

it.each<[string, unknown[], object[] | undefined]>([
  ['a number as text', [{ type: 'text', content: 42 }], [{ type: 'text', content: '42' }]],
  ['text in another field', [{ type: 'text', content: '', text_content: 'hi' }], [HI]],
  ['text besides an unknown action', [{ type: 'dance' }, HI], [HI]],
  [
    'numbers and booleans as strings',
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
    'a status without the field "leave"',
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
    'a list inside the text of a message',
    [{ type: 'text', content: json([HI, { type: 'tap', suffix: 'hat' }]) }],
    [HI, { type: 'tap', suffix: 'hat' }],
  ],
  [
    'text that only looks like a list',
    [{ type: 'text', content: '[{smiles}] hi' }],
    [{ type: 'text', content: '[{smiles}] hi' }],
  ],
  [
    'text about actions',
    [{ type: 'text', content: '[{"type":"transfer","amount":5}] is what {"type":"ban"} needs' }],
    [{ type: 'text', content: '[{"type":"transfer","amount":5}] is what {"type":"ban"} needs' }],
  ],
  ['a nudge', [{ type: 'pat_user' }], [{ type: 'pat_user' }]],
  ['blank text', [{ type: 'text', content: ' \n' }], undefined],
  ['markup without text', [HI, { type: 'text', content: '<br>' }], [HI]],
  ['text in the field "text"', [{ type: 'text', text: 'hi' }], [HI]],
  [
    'text in the field "text", with an empty "content"',
    [{ type: 'text', content: '', text: 'hi' }, HI],
    [HI, HI],
  ],
  [
    'a voice message without bold text',
    [{ type: 'voice_message', content: 'So **late**', duration: 2 }],
    [{ type: 'voice_message', content: 'So late', duration: 2 }],
  ],
  [
    'markup that chat bubbles do not show',
    [{ type: 'text', content: '# So\n**hi** <br>[me](https://a.b) *waves*\n```js\n2**3**4\n```' }],
    [{ type: 'text', content: 'So\n**hi** \nme (https://a.b) *waves*\n2**3**4' }],
  ],
  [
    'lines that were copied from the history in the prompt',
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
  [
    'a transfer with fields that a role cannot set',
    [{ type: 'transfer', id: 520, amount: 5, status: 'sent', transferTime: 'now' }],
    [{ type: 'transfer', id: '520', amount: 5 }],
  ],
  [
    'text besides actions',
    ['hi', { type: 'tap', suffix: 'hat' }],
    [HI, { type: 'tap', suffix: 'hat' }],
  ],
  [
    'text in several parts',
    [{ type: 'text', content: [{ type: 'text', text: 'hi' }, 'ho'] }],
    [HI, { type: 'text', content: 'ho' }],
  ],
  [
    'actions in fields with the name of their type',
    [{ text: 'hi' }, { tap: { suffix: 'hat' } }, { ban: false }],
    [HI, { type: 'tap', suffix: 'hat' }],
  ],
  [
    'no red packet, since only campaigns issue them',
    [{ type: 'red_packet', amount: 5 }],
    undefined,
  ],
  ['no transfer without an amount', [{ type: 'transfer', amount: 'a lot' }], undefined],
])('reads %s', async (_, actions, expected) => {
  expect(await read(json(actions))).toEqual(expected);
});

it.each([
  '(你拍了拍对方)',
  '(你发送了一个红包，红包金额为：66 Pirra，对方尚未领取)',
  '(你发送的红包已过期，红包金额为：66 Pirra)',
  '(你撤回了刚刚发送的一条消息)',
  '(你向对方发起了一次转账，转账金额是：¥52.00)',
  '(你接收了对方的转账，转账金额是：¥52.00)',
  '(你退还了对方的转账，转账金额是：¥52.00)',
  '(对方发送了一张图片，图片内容是：雪)',
  '(对方拍了拍你的頭)',
  '(对方领取了你发送的红包，红包金额为：66 Pirra)',
  '(对方发起了一次语音通话，状态：已接通，通话时长：00:10)',
  '(对方向你发起了一次转账，转账金额是：¥52.00)',
  '(对方接收了你的转账，转账金额是：¥52.00)',
  '(对方退还了你的转账，转账金额是：¥52.00)',
  '(对方撤回了一条消息，你没有看到被撤回的具体内容)',
])('removes a line that was copied from the prompt: %s', async (line) => {
  const [first] = (await read(json([{ type: 'text', content: `hi\n${line}` }]))) ?? [];
  expect(first).toEqual(HI);
});

it.each([
  ['$8.5', 8.5],
  ['1,000', 1000],
  ['1，000元', 1000],
  ['¥1,234,567.50', 1_234_567.5],
  ['Rp 50.000', 50_000],
  ['Rp. 1.500.000,00', 1_500_000],
  ['1.5', 1.5],
  ['1,234.567', 1234.567],
  ['0.125', 0.125],
  ['1,5', undefined],
  ['0,500', undefined],
  ['1,000 or 2,000', undefined],
])('reads "%s" as the amount %s', async (amount, expected) => {
  const [transfer] = (await read(json([{ type: 'transfer', amount }]))) ?? [];
  expect(transfer?.amount).toBe(expected);
});

it('reads dots before three digits as thousands separators, also in numbers', async () => {
  const [transfer] = (await read('[{"type":"transfer","amount":50.000}]')) ?? [];
  expect(transfer?.amount).toBe(50_000);
});

const LIST = json([HI]);
const WHOLE = json({ messages: [HI], thoughts: [{ type: 'create_memory' }], reflection: [] });

it.each([
  ['plain text', 'See you at 8 - "promise" [smiles]', 'See you at 8 - "promise" [smiles]'],
  [
    'a list with text around it',
    `Sure, here it is:\n\`\`\`json\n${LIST}\n\`\`\`\nAnything else?`,
    'hi',
  ],
  ['a list of strings', '["hi"]', 'hi'],
  ['a list in another field', `{"response":${LIST}}`, 'hi'],
  ['text in an object', '{"role":"assistant","content":"hi"}', 'hi'],
  ['a tool call', `<tool_call>{"name":"say","arguments":${json(HI)}}</tool_call>`, 'hi'],
  [
    'the response format of another API',
    json({ choices: [{ message: { role: 'assistant', content: LIST } }] }),
    'hi',
  ],
  [
    'a reply after its reasoning',
    `<thinking>[{"type":"text","content":"no"}]</thinking>${LIST}`,
    'hi',
  ],
  ['only reasoning', '<think>She is sad, and', undefined],
  ['text about reasoning tags', 'Put <think> in the prompt!', 'Put <think> in the prompt!'],
  ['chat template tokens', '<|im_start|>assistant\nhi<|im_end|>\n<|im_start|>user\nho', 'hi'],
  [
    'the last of several channels',
    `<|channel|>analysis<|message|>She {"is": "sad"}<|end|><|start|>assistant<|channel|>final<|message|>${LIST}<|return|>`,
    'hi',
  ],
  [
    'text that begins like the name of a speaker',
    '<|channel|>final<|message|>User by user.',
    'User by user.',
  ],
  [
    'text that begins with "Assistant"',
    '<|start|>assistant<|message|>Assistant! Tea!',
    'Assistant! Tea!',
  ],
  [
    'text that contains something like JSON',
    'Look: {"from": "you", "message": "no"} Odd.',
    'Look: {"from": "you", "message": "no"} Odd.',
  ],
  ['text besides an unknown action', 'Hm. {"type": "dance"}', 'Hm.'],
  ['speech in brackets', '[“Run!”] she says.', '[“Run!”] she says.'],
  ['lines of a script', 'Noa: hi\n**Noa:** you: ho', 'hi\nyou: ho'],
  ['a name on a line of its own', '**Noa:**\n\nhi', 'hi'],
  ["text that begins with the role's name", '[{"type":"text","content":"Noa：hi"}]', 'hi'],
  ['only a line that was copied from the prompt', '(你发送了一个红包)', '(你发送了一个红包)'],
  ['a list cut off', '[{"type":"text","content":"hi"},{"type":"text","content":"I th', 'hi'],
  ['the only text, cut off', '[{"type":"text","content":"I th', 'I th'],
  ['text in an object, cut off', '{"response":"I th', 'I th'],
  ['a list of strings, cut off', '["hi","I th', 'hi'],
  ['thoughts without messages', '{"thoughts":[],"reflection":[]}', undefined],
  ['an error of a proxy', '```json\n{"error":{"code":429}}\n```', undefined],
  ['an empty list', '```json\n[]\n```', undefined],
  ['null', 'null', undefined],
  ['an error page of a proxy', '<html>502 Bad Gateway</html>', undefined],
])('finds the text of %s', async (_, reply, words) => {
  const said = await parseModelReply(removeThinking(reply), { name: 'Noa' });
  expect(said?.messages.map(({ content }) => content)).toEqual(words && [words]);
});

it('does not mistake a time for the name of a role', async () => {
  const reply = await parseModelReply('8: hi\n8:30 is fine', { name: '8' });
  expect(reply?.messages).toEqual([{ type: 'text', content: 'hi\n8:30 is fine' }]);
});

const TAP = { type: 'tap', suffix: 'hat' };
const PAY = { type: 'transfer', amount: 52, note: 'tea' };
const text = (content: string) => ({ type: 'text', content });

it.each<[string, string, object[]]>([
  ['around it', `hi\n${json(TAP)}\nho <3`, [HI, TAP, text('ho <3')]],
  ['in paragraphs', `hi\n...\n\nho\n${json([TAP])}`, [text('hi\n...\n\nho'), TAP]],
  ['that are a number', `520\n${json(PAY)}`, [text('520'), PAY]],
  ['before a call of a tool', `hi\n<tool_call>${json(TAP)}</tool_call>`, [HI, TAP]],
  ['before what leads up to it', `hi\nHere is my reply:\n${json(TAP)}`, [HI, TAP]],
  ['in the line of that', `hi! Here is my reply: ${json(TAP)}`, [text('hi!'), TAP]],
  ['before thoughts', `hi\n${json({ thoughts: [{ type: 'create_memory' }] })}`, [HI]],
  ['that come again', `hi\n${json(TAP)}\nhi`, [HI, TAP, HI]],
])('keeps the text outside of JSON if the JSON has none, %s', async (_, reply, messages) => {
  expect(await read(reply)).toEqual(messages);
});

it.each([
  ':)',
  '{hugs}',
  '<sigh>',
  '5.',
  'Look at this:',
  '看這個：',
  'if a <b',
  '"Json" is my cat',
])('keeps text that looks like markup: %s', async (words) => {
  const reply = `${words}\n${json(TAP)}\n${words}`;
  expect(await read(reply)).toEqual([text(words), TAP, text(words)]);
});

it.each<[string, string, object[]]>([
  ['once more', `${json([HI, PAY])}\n${JSON.stringify([HI, PAY], null, 2)}`, [HI, PAY]],
  ['but not to the end', json([HI, PAY]) + json([HI, PAY]).slice(0, 60), [HI, PAY]],
  ['in another form', json([HI, PAY]) + json({ messages: [HI, PAY], thoughts: [] }), [HI, PAY]],
  ['in pieces', `hi\n${json(PAY)}\nhi\n${json(PAY)}`, [HI, PAY]],
  ['with another note', json([HI, PAY]) + json([HI, { ...PAY, note: 'milk' }]), [HI, PAY]],
  ['with other words', json([HI, TAP]) + json([HI, text('ho'), TAP]), [HI, TAP, text('ho')]],
  ['on purpose', json([HI, HI, TAP, TAP]), [HI, HI, TAP, TAP]],
  ['on purpose, each alone', `${json(HI)}\n`.repeat(4), [HI, HI, HI, HI]],
])('removes repeated actions, unless they are intended: %s', async (_, reply, messages) => {
  expect(await read(reply)).toEqual(messages);
});

it('reads thoughts and reflection, even with text around the JSON', async () => {
  expect(await parseModelReply(`Here:\n${WHOLE}`)).toEqual(JSON.parse(WHOLE));
});

it.each([
  ['repairs it', WHOLE, ['hi']],
  ['adds a comment', `I closed a quote.\n${WHOLE.replace('text', 'tap')}`, [undefined]],
  ['answers with nonsense', '[{"type":"dance"}]', undefined],
  ['refuses', "I'm sorry, but I can't help with that.", undefined],
])('has an unusable reply repaired once, by a model that %s', async (_, repaired, texts) => {
  const repair = jest.fn(async () => repaired);
  const reply = await parseModelReply('[{"type":"dance"}]', { repair });
  expect(reply?.messages.map(({ content }) => content)).toEqual(texts);
  expect(repair).toHaveBeenCalledTimes(1);
});

it.each([
  ['repaired', async () => LIST, 'hi'],
  ['used as it is if the repair fails', () => Promise.reject(new Error('offline')), 'Read "Dune'],
])('text that was mistaken for a field is %s', async (_, repair, words) => {
  const misread = '[{"type":"text","content":"Read "Dune", "Emma": both are "old"."}]';
  const reply = await parseModelReply(misread, { repair });
  expect(reply?.messages.map(({ content }) => content)).toEqual([words]);
});

it.each([
  [
    'an unknown field',
    '[{"type":"text","content":"Say "hi" to me","emotion":"shy","mood":null,"情绪":"害羞"}]',
    'Say "hi" to me',
  ],
  [
    'an incomplete field name',
    '[{"type":"text","content":"Say \\"hi\\" to me","thou',
    'Say "hi" to me',
  ],
  [
    'the rest of a list cut off',
    '[{"type":"text","content":"hi"},{"type":"text","content":"I',
    'hi',
  ],
])('does not request a repair because of %s', async (_, written, words) => {
  const repair = jest.fn();
  const reply = await parseModelReply(written, { repair });
  expect(reply?.messages).toEqual([{ type: 'text', content: words }]);
  expect(repair).not.toHaveBeenCalled();
});

it.each([
  ['without its field name', '[{"type":"text","Oh, really?"},{"type":"text","content":"ho"}]'],
  ['without a colon', '[{"type":"text","content" "Oh, really?"}]'],
  ['in a list of fields', '["type":"text","content":"Oh, really?"]'],
])('requests a repair of text %s', async (_, misread) => {
  const reply = await parseModelReply(misread, { repair: async () => LIST });
  expect(reply?.messages).toEqual([HI]);
});

it('does not request a repair of an empty reply', async () => {
  const repair = jest.fn();
  await parseModelReply('[]', { repair });
  expect(repair).not.toHaveBeenCalled();
});

const actionsByFormat = {
  'async-object': promptActionSchema.options,
  'action-array': promptActionSchema.options.filter(({ shape }) =>
    MESSAGE_ACTION_TYPES.has(shape.type.value),
  ),
};

it.each(['async-object', 'action-array'] as const)(
  'the prompt for repairs describes all actions and their required fields (%s)',
  async (format) => {
    const askModel = jest.fn<Promise<string>, [readonly { content: unknown }[]]>(async () => '[]');
    await aiFixJson('[', { routingKey: 'warm' }, format, askModel);
    const prompt = String(askModel.mock.lastCall![0][0]!.content);
    for (const { shape } of actionsByFormat[format]) {
      const { type, ...fields } = shape;
      const description = prompt.split('\n').find((line) => line.startsWith(`- "${type.value}":`));
      const requiredFields = Object.entries<z.ZodType>(fields)
        .filter(([, schema]) => !schema.safeParse(undefined).success)
        .map(([name]) => name);
      expect(description?.split(/\W+/)).toEqual(expect.arrayContaining(requiredFields));
    }
  },
);

const SCREEN = 'The screen lit up: {"message": "Do not turn around."} She froze [a floor creaked].';

it.each([
  ['plain text', '{Scene: the harbour}\n\n“Hm,” she says.', undefined],
  ['an unknown action', 'It read: {"type": "error"} She froze.', undefined],
  ['speech in brackets', '[“Run!”] she yelled, and “now”.', undefined],
  ['something like JSON', SCREEN, undefined],
  [
    'something like JSON at its beginning',
    '{"message": "Do not turn around."} She froze.',
    undefined,
  ],
  ['a speaker name, as in a script', 'Noa: “Hm.”', undefined],
  ['reasoning before it', `<think>Hm.</think>\n${SCREEN}`, SCREEN],
  [
    'chat template tokens',
    `<|channel|>analysis<|message|>Hm<|channel|>final<|message|>${SCREEN}`,
    SCREEN,
  ],
  ['JSON around it', json([HI, { type: 'text', content: '**ho**' }]), 'hi\n\n**ho**'],
  [
    'JSON with bare quotes around it',
    '[{"type":"text","content":"She says: "Hm." And goes."}]',
    'She says: "Hm." And goes.',
  ],
  ['JSON with text around it', `Sure.\n\`\`\`json\n${json([HI])}\n\`\`\`\nDone.`, 'hi'],
  ['JSON in single quotes', `[{'type': 'text', 'content': 'hi'}]`, 'hi'],
  [
    'broken JSON of a voice message with text around it',
    'Sure: [{type : "voice_message", "content":"She says: "Hm.""}]',
    'She says: "Hm."',
  ],
  ['broken JSON without actions', '{ "messages":["She says: "Hm.""]}', 'She says: "Hm."'],
  ['a list cut off', '[ {"type":"recalled_message","content":"Hm', 'Hm'],
  [
    'broken JSON that begins with the text',
    '[{"content":"She says: "Hm."","type":"text"}]',
    'She says: "Hm."',
  ],
  ['nothing in it', '[]', ''],
  ['only a nudge', '[{"type":"tap","suffix":"hat"}]', ''],
  [
    'an unknown action besides a nudge',
    '[{"type":"tap","suffix":"hat"},{"type":"story","content":"She goes."}]',
    undefined,
  ],
  [
    'a recalled message',
    '[{"type":"recalled_message","content":"Hm.","thoughts":["No.","Yes."]}]',
    'Hm.',
  ],
])('returns the whole story with %s', (_, reply, story = reply) => {
  expect(extractStoryModeReplyText(removeThinking(reply))).toBe(story);
});

it.each(['\n', '[{}]\n', '[{"type":"tap"}]\n', ':', '-', 'reply '])(
  'stays fast when a model repeats %j outside of JSON',
  async (odd) => {
    const start = performance.now();
    await read(`${json(TAP)}\n${odd.repeat(100_000 / odd.length)}x`);
    expect(performance.now() - start).toBeLessThan(2000);
  },
);

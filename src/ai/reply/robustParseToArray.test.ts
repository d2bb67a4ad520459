import { robustParseToArray } from './robustParseToArray';

const text = (content: string) => ({ type: 'text', content });

it.each([
  ['text around a list', 'Sure [smiles]:\n[{"type":"text","content":"a"}]\nDone.', [[text('a')]]],
  [
    'unescaped quotation marks',
    '[{"type":"text","content":"他说"你好"然后走了"}]',
    [[text('他说"你好"然后走了')]],
  ],
  ['curly quotation marks', '[{“type”：“text”，“content”：“a “b” c”}]', [[text('a “b” c')]]],
  [
    'single quotation marks',
    `[{'type': 'text', 'content': 'I\\'m "here", it's me'}]`,
    [[text(`I'm "here", it's me`)]],
  ],
  [
    'backslashes that are no escapes',
    String.raw`[{"type":"text","content":"¯\_(ツ)_/¯ \o/ it\'s"}]`,
    [[text(String.raw`¯\_(ツ)_/¯ \o/ it's`)]],
  ],
  [
    'field names without quotation marks',
    '[{type:"text",content:"a",ids:["b"],mood:"c",leave:true}, {content:"a",leave : false }]',
    [
      [
        { ...text('a'), leave: true, ids: ['b'], mood: 'c' },
        { content: 'a', leave: false },
      ],
    ],
  ],
  ['additional commas', '[{"type":"text","content":"a, ] b",},,]', [[text('a, ] b')]]],
  [
    'missing commas and quotation marks',
    '[{"type":"text"\n"content":"a"} {"type":"text","content":"b}, {"type":"text","content":"c"}]',
    [[text('a'), text('b'), text('c')]],
  ],
  [
    'additional and missing brackets',
    '{"messages":[{"type":"text","content":"a"}}, {"type":"text","content":"b"],"thoughts":[]}',
    [{ messages: [text('a'), text('b')], thoughts: [] }],
  ],
  [
    'several objects and lists',
    '{"type":"text","content":"a"} [{"type":"text","content":"b"}]',
    [text('a'), [text('b')]],
  ],
  [
    'a list cut off',
    '[{"type":"text","content":"a"}, {"type":"text","content":"b"}, {"type":"text","content":"c',
    [[text('a'), text('b'), { type: 'text' }]],
  ],
  [
    'a field name that was written twice',
    '{"type":"transfer","amount":5,"note":"note":"tea"}',
    [{ type: 'transfer', amount: 5, note: 'tea' }],
  ],
  ['text without a field name', '{"type":"text":"hello"}', [text('hello')]],
  [
    'numbers, booleans, null and escapes',
    '{"a": -1.5, "b": True, // no\n "c": null, "d": "\\u4f60\\n\\/"}',
    [{ a: -1.5, b: true, c: null, d: '你\n/' }],
  ],
  [
    'thousands separators',
    '{"amount":1,000,"cost":NT$52,000.50,"ids":[1,200],"five":5,"note":"1,000"}',
    [{ amount: '1,000', cost: 'NT$52,000.50', ids: [1, 200], five: 5, note: '1,000' }],
  ],
  [
    'quotation marks in the items of a list',
    '{"thoughts":["你总说"没事"，"还好"。","Is "it" on?", "b"]}',
    [{ thoughts: ['你总说"没事"，"还好"。', 'Is "it" on?', 'b'] }],
  ],
  ['items without commas', '["a "b" c"\n"d", {"e": 1}]', [['a "b" c', 'd', { e: 1 }]]],
  ['turns', '{turns: ["a"]}', [{ turns: ['a'] }]],
  ['speech', '{Scene: night} 晚上8点见 [笑] {smile} "ok"', []],
])('reads %s', (_, reply, values) => {
  expect(robustParseToArray(reply)).toEqual(values);
});

it.each([
  '你总说"没事"，"还好"，我才不信呢。',
  'Have you read "Dune", "Emma" or "It"?',
  '"Dune", 3 times',
  '她说：“走吧”，然后“砰”的一声',
  'It is "true", or "null": who knows',
  "You 'forgot', 'lost' or 'sold' it",
  '[she says "hi"] come here',
  'Wait, "type: text", what?',
  'if (a) { b } else [c] and so on',
  'const a = {"b": 1}; // so',
])('finds the end of a string that contains quotation marks: %s', (words) => {
  const action = { type: 'text', content: words };
  const one = `{"type":"text","content":"${words}"}`;
  const other = `{ "content": "${words}",\n "type": "text" }`;
  expect(robustParseToArray(`[${one},${other}]`)).toEqual([[action, action]]);
  const transfer = `{"type":"transfer","note":"${words}","amount":5,"mood":["a","b"]}`;
  expect(robustParseToArray(`{"messages":[${transfer}],"thoughts":[${one}]}`)).toEqual([
    {
      messages: [{ type: 'transfer', note: words, amount: 5, mood: ['a', 'b'] }],
      thoughts: [action],
    },
  ]);
});

it.each(['[{', '{"', '[{"a":', '}', '"a":"b}', '"', '", ', '"a ', ' ', '\\'])(
  'stays fast when a model repeats %s',
  (odd) => {
    const start = performance.now();
    robustParseToArray(`[{"type":"text","content":"${odd.repeat(20_000)}x`);
    robustParseToArray(`${odd.repeat(20_000)}x`);
    expect(performance.now() - start).toBeLessThan(2000);
  },
);

import { robustParseToArray } from './robustParseToArray';

const text = (content: string) => ({ type: 'text', content });

it.each([
  ['prose around a list', 'Sure!\n[{"type":"text","content":"a"}]\nDone.', [text('a')]],
  ['fences in any case', '```JSON\n[{"type":"text","content":"a"}]\n```', [text('a')]],
  ['bare quotes', '[{"type":"text","content":"他说"你好"然后走了"}]', [text('他说"你好"然后走了')]],
  ['trailing commas', '[{"type":"text","content":"a",},]', [text('a')]],
  ['a comma and a bracket in the words', '[{"type":"text","content":"a, ] b",}]', [text('a, ] b')]],
  [
    'objects without a list',
    '{"type":"text","content":"a"} {"type":"text","content":"b"}',
    [text('a'), text('b')],
  ],
  [
    'a list after another',
    '[{"type":"text","content":"a"}] [{"type":"text","content":"b"}]',
    [[text('a')], [text('b')]],
  ],
  [
    'the first of a list cut off',
    '[{"type":"text","content":"a"}, {"type":"text","content":"b"}, {"ty',
    [text('a')],
  ],
  [
    'a key written twice',
    '{"type":"transfer","amount":5,"note":"note":"tea"}',
    [{ type: 'transfer', amount: 5, note: 'tea' }],
  ],
  ['words without their key', '{"type":"text":"hello"}', [text('hello')]],
  ['plain prose', 'how are you', [text('how are you')]],
  ['a number in prose', '晚上8点见', [8]],
])('reads %s', (_, reply, values) => {
  expect(robustParseToArray(reply)).toEqual(values);
});

it.each([
  ['no text', null, 'input must be a string'],
  ['nothing', '  ', '未解析出任何 JSON 元素'],
  ['an object cut off', '{"type":"text","content":"a", "b": {', '未找到配对的括号'],
  ['an emoticon in brackets', '好的[笑]', '无法解析 JSON token'],
  ['a date in prose', '2025-01-01 见', '无法解析数字 token'],
  ['a type name in place of words', '{"type":"text":"sticker"}', '无法解析 JSON token'],
])('says why it cannot read %s', (_, reply, message) => {
  expect(() => robustParseToArray(reply)).toThrow(message);
});

import { formatJson } from './formatJson';

it('keeps the declared fields of known actions and drops red packets', () => {
  const reply = [
    { type: 'red_packet', amount: 5 },
    { type: 'text', content: 'hi', mood: 'good' },
    { type: 'create_memory', memory_content: 'likes tea', importance_score: 7 },
  ];
  expect(formatJson(JSON.stringify(reply))).toEqual([
    { type: 'text', content: 'hi' },
    { type: 'create_memory', memory_content: 'likes tea' },
  ]);
});

it.each([
  ['an unknown type', '[{"type":"text","content":"a"},{"type":"dance"}]', '解析失败: 1.type: '],
  ['a missing field', '[{"type":"transfer"}]', '解析失败: 0.amount: '],
  ['an unreadable reply', '好的[笑]', '解析失败: 无法解析 JSON token'],
])('answers %s with one format error that quotes the reply', (_, reply, beginning) => {
  const [error, ...rest] = formatJson(reply);
  expect(rest).toEqual([]);
  expect(error!.type).toBe('format_error');
  expect(error!.content).toMatch(new RegExp(`^${beginning}`));
  expect(String(error!.content).endsWith(`\n\n原始内容: ${reply}`)).toBe(true);
});

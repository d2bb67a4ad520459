import { parseAIResponse } from './parseAIResponse';

const TEXT = { type: 'text', content: 'hi' };
const STATUS = { type: 'change_status', status_content: 'away', leave: true };
const json = JSON.stringify;

it.each([
  ['a list', json([TEXT, STATUS]), [TEXT, STATUS]],
  ['a fence with a language', `\`\`\`json\n${json([TEXT])}\n\`\`\``, [TEXT]],
  ['a bare fence', `\`\`\`\n${json([TEXT])}\n\`\`\``, [TEXT]],
  ['an object on each line', `${json(TEXT)}\n\n${json(STATUS)}`, [TEXT, STATUS]],
  ['a single action', json(TEXT), [TEXT]],
  [
    'raw line breaks in a string',
    '[{"type":"text","content":"a\nb\tc"}]',
    [{ ...TEXT, content: 'a\nb\tc' }],
  ],
  [
    'a string left open before the next action',
    '[{"type":"text","content":"hi}, {"type":"text","content":"hi"}]',
    [TEXT, TEXT],
  ],
  ['items that are no actions', json([TEXT, null, 'hi', 3, { content: 'hi' }]), [TEXT]],
  ['a line without a type', `${json(TEXT)}\n{"content":"hi"}`, []],
  ['bare quotes in a string', '[{"type":"text","content":"say "hi" now"}]', []],
  ['prose', 'hello there', []],
  ['nothing', '', []],
])('reads %s', (_, reply, messages) => {
  expect(parseAIResponse(reply)).toEqual({ messages, thoughts: [], reflection: [] });
});

it('reads an object with thoughts, even if fields are missing', () => {
  const thoughts = [{ type: 'create_memory', memory_content: 'likes tea', importance_score: 7 }];
  expect(parseAIResponse(json({ messages: [TEXT], thoughts }))).toEqual({
    messages: [TEXT],
    thoughts,
    reflection: [],
  });
  expect(parseAIResponse(json({ messages: 'hi', thoughts })).messages).toEqual([]);
});

it('converts recalled messages to their stored form, or to text if the thoughts are unusable', () => {
  const recall = (content: string, thoughts: unknown) => ({
    type: 'recalled_message',
    content,
    thoughts,
  });
  const reply = [recall(' I miss you ', ['oops']), recall('hi', ['删了吧']), recall(' ', ['oops'])];
  expect(parseAIResponse(json(reply)).messages).toEqual([
    {
      type: 'recalled_message',
      source: 'assistant_generated',
      originalType: 'text',
      originalPayload: { type: 'text', content: 'I miss you' },
      innerThoughts: ['oops', 'oops'],
    },
    TEXT,
  ]);
});

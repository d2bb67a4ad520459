import type { LocalMessage } from '@/model';
import { readRoleAction } from './readRoleAction';

const read = (content: unknown, more: Partial<LocalMessage> = {}) =>
  readRoleAction({
    id: 'm1',
    role: 'assistant',
    content: typeof content === 'string' ? content : JSON.stringify(content),
    createdAt: 1,
    ...more,
  });

test.each([
  ['bare words, the rest of a broken reply', 'hello'],
  ['a number', '42'],
  ['what only takes effect', { type: 'change_status', status_content: 'busy', leave: false }],
  ['a text without words', { type: 'text', content: '' }],
])('a role does not say %s', (_, content) => {
  expect(read(content)).toBeUndefined();
});

test('words under another name are said all the same', () => {
  expect(read({ type: 'text', text_content: 'hello' })).toMatchObject({ content: 'hello' });
});

test('what the server says was taken back does not show', () => {
  expect(read({ type: 'text', content: 'secret' }, { isRecalled: true })).toMatchObject({
    type: 'recalled_message',
    source: 'assistant_generated',
  });
});

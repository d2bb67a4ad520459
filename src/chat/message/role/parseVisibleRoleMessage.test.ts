import type { LocalMessage } from '@/model';
import { parseVisibleRoleMessage } from './parseVisibleRoleMessage';

const parseAction = (content: unknown, more: Partial<LocalMessage> = {}) =>
  parseVisibleRoleMessage({
    id: 'm1',
    role: 'assistant',
    content: typeof content === 'string' ? content : JSON.stringify(content),
    createdAt: 1,
    ...more,
  });

test.each([
  ['plain text, the rest of an invalid reply', 'hello'],
  ['a number', '42'],
  [
    'an action without visible content',
    { type: 'change_status', status_content: 'busy', leave: false },
  ],
  ['an empty text', { type: 'text', content: '' }],
])('%s is not shown', (_, content) => {
  expect(parseAction(content)).toBeUndefined();
});

test('a text in a field with another name is shown', () => {
  expect(parseAction({ type: 'text', text_content: 'hello' })).toMatchObject({ content: 'hello' });
});

test('a message that the server marks as recalled is shown as recalled', () => {
  expect(parseAction({ type: 'text', content: 'secret' }, { isRecalled: true })).toMatchObject({
    type: 'recalled_message',
    source: 'assistant_generated',
  });
});

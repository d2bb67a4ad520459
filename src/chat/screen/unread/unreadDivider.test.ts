import type { LocalMessage } from '@/model';
import { resolveUnreadDividerMessageId } from './unreadDivider';

/** "r" is what the role says, "u" what the user does, "e" an empty text of the role. */
const chat = (roles: string): LocalMessage[] =>
  [...roles].map((role, index) => ({
    id: `${role}${index}`,
    role: role === 'u' ? 'user' : 'assistant',
    content:
      role === 'u' ? 'hi' : JSON.stringify({ type: 'text', content: role === 'e' ? '' : 'x' }),
    createdAt: index,
  }));

test.each([
  ['the first of three', 'uurrr', { unreadCount: 3 }, { id: 'r2', frozenId: 'r2' }],
  ['not the user, nor what is empty', 'rruer', { unreadCount: 2 }, { id: 'r1', frozenId: 'r1' }],
  ['the oldest, until enough are loaded', 'urr', { unreadCount: 5 }, { id: 'r1' }],
  [
    'where it came to rest',
    'rrrr',
    { unreadCount: 1, frozenId: 'r1' },
    { id: 'r1', frozenId: 'r1' },
  ],
  [
    'the known first one',
    'rrr',
    { unreadCount: 1, firstMessageId: 'r0' },
    { id: 'r0', frozenId: 'r0' },
  ],
  ['nowhere when the first one is not loaded', 'rrr', { unreadCount: 1, firstMessageId: 'x' }, {}],
  ['nowhere when all is read', 'rrr', { unreadCount: 0 }, {}],
])('the divider stands above %s', (_, roles, search, found) => {
  expect(resolveUnreadDividerMessageId({ messages: chat(roles), ...search })).toEqual(found);
});

import type { LocalMessage } from '@/model';
import { resolveUnreadDividerMessageId } from './unreadDivider';

/**
 * Creates a chat from letters: "r" is a message of the role, "u" a message of the user, "e" an
 * empty message of the role.
 */
const chat = (roles: string): LocalMessage[] =>
  [...roles].map((role, index) => ({
    id: `${role}${index}`,
    role: role === 'u' ? 'user' : 'assistant',
    content:
      role === 'u' ? 'hi' : JSON.stringify({ type: 'text', content: role === 'e' ? '' : 'x' }),
    createdAt: index,
  }));

test.each([
  ['the first of three unread messages', 'uurrr', { unreadCount: 3 }, { id: 'r2', isFinal: true }],
  [
    'an unread message of the role, ignoring the user and empty messages',
    'rruer',
    { unreadCount: 2 },
    { id: 'r1', isFinal: true },
  ],
  [
    'the oldest loaded message while some unread ones are not loaded',
    'urr',
    { unreadCount: 5 },
    { id: 'r1', isFinal: false },
  ],
  [
    'the first unread message, if it is known',
    'rrr',
    { unreadCount: 1, firstMessageId: 'r0' },
    { id: 'r0', isFinal: true },
  ],
  [
    'no message if the first unread one is not loaded',
    'rrr',
    { unreadCount: 1, firstMessageId: 'x' },
    { isFinal: false },
  ],
  ['no message if all are read', 'rrr', { unreadCount: 0 }, { isFinal: false }],
])('the divider is above %s', (_, roles, search, found) => {
  expect(resolveUnreadDividerMessageId({ messages: chat(roles), ...search })).toEqual(found);
});

import { OFFICIAL_ASSISTANT_ID, type ChatGroup, type Contact } from '@/model';
import { getContactsForChatList, listConversations } from './listConversations';

const role = (id: string, fields: Partial<Contact> = {}): Contact => ({ id, name: id, ...fields });

const group = (id: string, fields: Partial<ChatGroup> = {}): ChatGroup => ({
  id,
  cid: '',
  name: id,
  members: [],
  createdAt: 1,
  updatedAt: 1,
  ...fields,
});

test('chats are sorted by pin, then by last message, and otherwise keep their order', () => {
  const contacts = [
    role('silent'),
    role('silent too'),
    role(OFFICIAL_ASSISTANT_ID, { lastMessageTime: 99 }),
    role('old', { lastMessageTime: 1 }),
    role('new', { lastMessageTime: 9 }),
    role('pinned last', { lastMessageTime: 2, pinned: true, pinnedAt: 50 }),
    role('pinned by time only', { lastMessageTime: 3, pinnedAt: 40 }),
  ];
  const groups = [
    group('dismissed', { lastMessageTime: 100, deleted: true }),
    group('as old'),
    group('without a message', { createdAt: 5, lastMessageTime: 0 }),
    group('pinned group', { lastMessageTime: 4, pinned: true }),
  ];
  expect(listConversations(contacts, groups).map(({ key }) => key)).toEqual([
    'g_pinned group',
    'pinned by time only',
    'pinned last',
    'new',
    'g_without a message',
    'old',
    'g_as old',
    'silent',
    'silent too',
  ]);
  expect(contacts[0]!.id).toBe('silent');
});

test.each([
  ['there are announcements', '', true, true],
  ['there are no announcements', 'News', false, false],
  ['announcements are loading and it has a preview', 'News', undefined, true],
  ['announcements are loading and it has no preview', '', undefined, false],
])(
  'whether the official assistant is listed if %s',
  (_, lastMessage, hasAnnouncements, isListed) => {
    const contacts = [role(OFFICIAL_ASSISTANT_ID, { lastMessage })];
    expect(listConversations(contacts, [], hasAnnouncements)).toHaveLength(Number(isListed));
  },
);

test('while previews load, roles from the server are only listed if their last message is known', () => {
  const roles = [
    role('from another device', { serverId: 's' }),
    role('empty', { serverId: 's', lastMessage: '' }),
    role('known', { serverId: 's', lastMessage: 'Hi' }),
    role('new to the server'),
  ];
  expect(getContactsForChatList(roles, true)).toEqual(roles.slice(1));
  expect(getContactsForChatList(roles, false)).toEqual(roles);
});

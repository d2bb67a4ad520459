import { queryClient, queryKeys } from '@/core/query';
import { groupsAtom, setContacts, atomStore, STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { ChatGroup, MessageSenderType, ParsedMessageContent } from '@/model';
import { getMessageSender } from './getMessageSender';

jest.mock('@/platform/toast', () => ({}));

beforeEach(() => {
  SyncStorage.setItem(STORAGE_KEYS.USER_ID, 'user');
  queryClient.setQueryData([queryKeys.profile], { id: 'user', name: 'Tom', avatar: 'tom.png' });
  setContacts(() => [
    { id: 'mia', serverId: 'bot-mia', name: 'Mia', avatar: 'new.png' },
    { id: 'leo', name: 'Leo', avatar: 7 },
  ]);
  const members = [{ roleId: 'mia', name: 'Mimi', avatar: 'member.png' }];
  atomStore.set(groupsAtom, [{ id: 'local', cid: 'room', members } as unknown as ChatGroup]);
});

const mia = { id: 'mia', serverId: 'bot-mia' };

it.each<[string, string, MessageSenderType, Partial<ParsedMessageContent>, object | undefined]>([
  [
    'the user',
    'room',
    'user',
    {},
    { id: 'user', serverId: 'user', name: 'Tom', avatar: 'tom.png' },
  ],
  ['the role of a chat', 'mia', 'assistant', {}, { ...mia, name: 'Mia', avatar: 'new.png' }],
  [
    'a member, with the avatar at the time of the message',
    'room',
    'assistant',
    { groupSenderId: 'mia', groupSenderName: 'Old', groupSenderAvatar: 'old.png' },
    { ...mia, name: 'Mimi', avatar: 'old.png' },
  ],
  [
    'a member by its server id',
    'room',
    'assistant',
    { groupSenderId: 'bot-mia' },
    { ...mia, name: 'Mimi', avatar: 'member.png' },
  ],
  [
    'a former member',
    'room',
    'assistant',
    { groupSenderId: 'leo', groupSenderName: 'Old' },
    { id: 'leo', name: 'Leo', avatar: 7 },
  ],
  [
    'a deleted role',
    'room',
    'assistant',
    { groupSenderId: 'gone', groupSenderName: 'Zoe' },
    { id: 'gone', name: 'Zoe' },
  ],
  ['nobody for a notice', 'room', 'system', { groupSenderId: 'mia' }, undefined],
])('returns %s', (_, chatId, role, fields, sender) => {
  const content = JSON.stringify({ type: 'text', content: 'hi', ...fields });
  expect(getMessageSender(chatId, { role, content })).toEqual(sender);
});

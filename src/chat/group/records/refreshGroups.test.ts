import { abortAllRunningTasksOfSession } from '@/core/events';
import { atomStore, getGroups, groupsAtom } from '@/core/state';
import type { ChatGroup } from '@/model';
import { addUnreadCount, getUnreadCount } from '@/roles/unread';
import { mockApi } from '@/session/testing';
import { changeGroupOptimistically } from './changeGroupOptimistically';
import type { GroupConversation } from './groupApi';
import { mergeGroupConversations } from './mergeGroupConversations';
import { refreshGroups } from './refreshGroups';

const group: ChatGroup = {
  id: 'local',
  cid: 'room',
  name: 'Picnic',
  avatar: 'old.jpg',
  members: [{ roleId: 'mia', name: 'Mia' }],
  createdAt: 5,
  updatedAt: 6,
  memorySyncEnabled: true,
  deleted: true,
  lastMessageI18n: { key: '[图片]' },
  lastMessageTime: 100,
};
const listed: GroupConversation = { cid: 'room', type: 'GROUP' };

test.each<[string, Partial<GroupConversation>, Partial<ChatGroup>]>([
  [
    'empty fields from the server change nothing',
    { name: ' ', avatar: null, createdAt: 0, updatedAt: '' },
    {},
  ],
  [
    'fields from the server replace those of the device',
    {
      name: ' Lunch ',
      avatar: 'new.jpg',
      createdAt: '1970-01-01T00:00:00.007Z',
      updatedAt: 8,
      backgroundImage: 'sky.jpg',
      clearMessagesTs: 9,
    },
    {
      name: 'Lunch',
      avatar: 'new.jpg',
      createdAt: 7,
      updatedAt: 8,
      background: 'sky.jpg',
      clearMessagesTs: 9,
    },
  ],
  [
    'the device keeps its preview of the same message',
    { lastMessagePreview: 'picture', lastClientMessageTs: 100 },
    {},
  ],
  [
    'a newer message replaces the preview',
    { lastMessagePreview: 'Hi', lastClientMessageTs: 101 },
    { lastMessage: 'Hi', lastMessageTime: 101, lastMessageI18n: undefined },
  ],
  [
    'the preview of a message that another device has cleared is removed',
    { clearMessagesTs: 100 },
    { clearMessagesTs: 100, lastMessageTime: undefined, lastMessageI18n: undefined },
  ],
])('%s', (_, record, changes) => {
  const [merged] = mergeGroupConversations([group], [{ ...listed, ...record }]);
  expect(merged).toEqual({ ...group, ...changes });
});

test('the groups have the order of the server, and a default name if they have none', () => {
  const fromServer = { ...group, id: 'second', cid: '' };
  const merged = mergeGroupConversations(
    [group, fromServer, { ...group, id: 'gone', cid: 'gone' }],
    [
      { cid: 'new', type: 'GROUP' },
      { cid: 'chat', type: 'PRIVATE' },
      { ...listed, cid: 'second' },
      listed,
    ],
  );
  expect(merged.map(({ id, cid, members }) => [id, cid, members.length])).toEqual([
    ['new', 'new', 0],
    ['second', 'second', 1],
    ['local', 'room', 1],
  ]);
  expect(merged[0]?.name).toBe('Group chat');
});

describe('during a refresh', () => {
  const LIST = 'GET /v1/chat/conversations/query/list';
  const answer = (...cids: string[]) => ({
    body: { conversations: cids.map((cid) => ({ cid, type: 'GROUP' })) },
  });

  beforeEach(() => atomStore.set(groupsAtom, [group]));

  test('a group that is created during the request keeps its members', async () => {
    const answers = [answer('room'), answer('made', 'room')];
    mockApi({
      [LIST]: () => {
        if (answers.length === 2)
          atomStore.set(groupsAtom, [{ ...group, id: 'made', cid: 'made' }, group]);
        return answers.shift()!;
      },
    });
    await refreshGroups();
    expect(getGroups().map(({ id, members }) => [id, members.length])).toEqual([
      ['made', 1],
      ['local', 1],
    ]);
  });

  test('a new name that is being sent stays', async () => {
    let name = 'Picnic';
    mockApi({
      [LIST]: () => ({ body: { conversations: [{ cid: 'room', type: 'GROUP', name }] } }),
    });
    void changeGroupOptimistically('local', { name: 'Lunch' }, async () => {
      await new Promise(process.nextTick);
      name = 'Lunch';
    });
    await refreshGroups();
    expect(getGroups()[0]?.name).toBe('Lunch');
  });

  test('the unread messages of a group that another device has dismissed are cleared', async () => {
    atomStore.set(groupsAtom, [group, { ...group, id: 'gone', cid: 'gone' }]);
    ['local', 'gone'].forEach((id) => addUnreadCount(id, 2));
    mockApi({ [LIST]: answer('room') });
    await refreshGroups();
    expect(['local', 'gone'].map(getUnreadCount)).toEqual([2, 0]);
  });

  test('a response after a sign-out is ignored', async () => {
    mockApi({
      [LIST]: () => {
        abortAllRunningTasksOfSession();
        atomStore.set(groupsAtom, []);
        return answer('room');
      },
    });
    await expect(refreshGroups()).rejects.toThrow();
    expect(getGroups()).toEqual([]);
  });
});

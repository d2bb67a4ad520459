import { abortAllRunningTasksOfSession } from '@/core/events';
import { atomStore, getGroups, groupsAtom, setContacts } from '@/core/state';
import type { ChatGroup, Contact } from '@/model';
import { mockApi } from '@/session/testing';
import { createTestDatabase } from '@/store/db/testing';
import { MessageRepository } from '@/store/messages/MessageRepository';
import { buildDefaultGroupName } from './buildDefaultGroupName';
import { createGroupWithRoles } from './createGroupWithRoles';
import { inviteMembers } from './inviteMembers';

jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
}));
jest.mock('../memories', () => ({ ensureBriefCards: jest.fn().mockResolvedValue(undefined) }));

const CHECK = 'POST /v1/ai/text/check';
const CREATE = 'POST /v1/chat/conversations/create/group';
const LIST = 'GET /v1/chat/conversations/query/list';
const ADD = 'POST /v1/chat/conversations/members/members';
const MEMBERS = 'GET /v1/chat/conversations/members/members';
const approved = { body: { isApproved: true } };
const made = { body: { cid: 'room' } };
const mia = { id: 'mia', name: 'Mia', avatar: 7 };
const leo = { id: 'leo', name: 'Leo', avatar: 'leo.png' };
const members = [
  { roleId: 'leo', name: 'Leo', avatar: 'leo.png', cid: 'chat-leo' },
  { roleId: 'mia', name: 'Mia' },
];

const create = (userName = 'Tom') =>
  createGroupWithRoles({ userName, selectedMembers: [leo, mia] });
const readHints = async () =>
  (await MessageRepository.getAllMessages('room')).map(
    ({ content }) => (JSON.parse(content) as { params: { names: string[] } }).params.names,
  );

beforeEach(async () => {
  await createTestDatabase();
  atomStore.set(groupsAtom, []);
  setContacts(() => [
    { ...mia, serverId: 'bot-mia' },
    { ...leo, serverId: 'bot-leo', cid: 'chat-leo' },
    { id: 'new', name: 'New' },
    { id: 'gone', name: 'Gone', serverId: 'bot-gone', sourceDeleted: true } as Contact,
  ]);
});

test.each([
  ['a'.repeat(16), `${'a'.repeat(16)}、Tom`],
  ['a'.repeat(17), `${'a'.repeat(17)}、T…`],
  [`${'a'.repeat(18)}😀`, `${'a'.repeat(18)}…`],
])('the default name for the member %s is %s', (name, expected) => {
  expect(buildDefaultGroupName([{ name }], 'Tom')).toBe(expected);
});

test('a new group is first in the list, with its members in the order of selection and a message about them', async () => {
  // Simulate a refresh that adds the new group while the request to create it is in flight.
  atomStore.set(groupsAtom, [{ id: 'room', cid: 'room', members: [] } as unknown as ChatGroup]);
  const sent: unknown[] = [];
  mockApi({
    [CHECK]: approved,
    [CREATE]: (body) => {
      sent.push(JSON.parse(body as string));
      return made;
    },
  });
  await expect(create()).resolves.toMatchObject({ ok: true });
  expect(sent).toEqual([
    {
      name: 'Leo、Mia、Tom',
      members: [
        { memberId: 'bot-leo', memberType: 'BOT' },
        { memberId: 'bot-mia', memberType: 'BOT' },
      ],
    },
  ]);
  expect(getGroups()).toMatchObject([{ cid: 'room', members, kickoffPending: true }]);
  await expect(readHints()).resolves.toEqual([['Leo', 'Mia']]);
});

test.each([
  ['the connection is lost', 0],
  ['a gateway times out', 504],
])('a group is created only once when %s', async (_, status) => {
  const conversations = [{ cid: 'room', type: 'GROUP', name: 'Leo、Mia、Tom' }];
  const loseAnswer = () => {
    // Simulates a refresh that has added the group before the response was lost.
    atomStore.set(groupsAtom, [{ id: 'room', cid: 'room', members: [] } as unknown as ChatGroup]);
    return { status };
  };
  mockApi({ [CHECK]: approved, [CREATE]: loseAnswer, [LIST]: { body: { conversations } } });
  await expect(create()).resolves.toMatchObject({ ok: true, group: { cid: 'room', members } });
});

test('a second attempt finds the group if the connection was lost during the first one', async () => {
  const conversations = [{ cid: 'room', type: 'GROUP', name: 'Leo、Mia、Tom' }];
  mockApi({ [CHECK]: approved, [CREATE]: { status: 0 }, [LIST]: { status: 0 } });
  await expect(create()).resolves.toMatchObject({ ok: false, error: 'API' });
  // The connection returns, and a refresh adds the new group.
  atomStore.set(groupsAtom, [{ id: 'room', cid: 'room', members: [] } as unknown as ChatGroup]);
  const calls = mockApi({ [CHECK]: approved, [LIST]: { body: { conversations } } });
  // The user has a new name, which is a part of the group's default name.
  await expect(create('Tim')).resolves.toMatchObject({ ok: true, group: { cid: 'room', members } });
  expect(calls).not.toContain(CREATE);
});

const many = Array.from({ length: 100 }, (_, id) => ({ id: String(id) }) as ChatGroup);

test.each<[string, ChatGroup[], Parameters<typeof mockApi>[0], string[], string]>([
  ['the user has a hundred groups', many, {}, ['mia'], 'LIMIT'],
  ['no role is selected', [], {}, [], 'NO_MEMBERS'],
  ['the server does not know a role', [], {}, ['mia', 'new'], 'API'],
  ['a role was deleted by its creator', [], {}, ['gone'], 'API'],
  ['the name is refused', [], { [CHECK]: { body: { isApproved: false } } }, ['mia'], 'NAME_AUDIT'],
  ['the name cannot be checked', [], { [CHECK]: { status: 500 } }, ['mia'], 'API'],
  ['the server refuses', [], { [CHECK]: approved, [CREATE]: { status: 400 } }, ['mia'], 'API'],
  [
    'the user signs out during the request',
    [],
    {
      [CHECK]: approved,
      [CREATE]: () => {
        abortAllRunningTasksOfSession();
        return made;
      },
    },
    ['mia'],
    'SIGNED_OUT',
  ],
])('no group is created when %s', async (_, groups, answers, ids, error) => {
  atomStore.set(groupsAtom, groups);
  const calls = mockApi(answers);
  const selectedMembers = ids.map((id) => ({ id, name: id }));
  await expect(createGroupWithRoles({ userName: 'Tom', selectedMembers })).resolves.toMatchObject({
    ok: false,
    error,
  });
  expect(getGroups()).toBe(groups);
  expect(calls.includes(CREATE)).toBe(CREATE in (answers ?? {}));
});

describe('an invitation', () => {
  const roles = (count: number) =>
    Array.from({ length: count }, (_, id) => ({ roleId: `role-${id}`, name: 'Role' }));
  const invite = (present: number) => {
    const group = { id: 'local', cid: 'room', members: roles(present), avatar: 'stays.jpg' };
    atomStore.set(groupsAtom, [group as ChatGroup]);
    return inviteMembers({ groupId: 'local', selectedMembers: [leo, mia] });
  };
  const inside = ['bot-leo', 'bot-mia'].map((memberId) => ({
    memberId,
    memberType: 'BOT',
    status: 'ACTIVE',
  }));

  test.each<[string, Parameters<typeof mockApi>[0]]>([
    ['can fill the group', {}],
    [
      'succeeds if only the response was lost',
      { [ADD]: { status: 0 }, [MEMBERS]: { body: { members: inside } } },
    ],
  ])('%s', async (_, answers) => {
    mockApi(answers);
    await expect(invite(3)).resolves.toEqual({ ok: true });
    expect(getGroups()).toMatchObject([
      { members: [...roles(3), ...members], avatar: 'stays.jpg' },
    ]);
    await expect(readHints()).resolves.toEqual([['Leo', 'Mia']]);
  });

  test('of members that another device has added meanwhile succeeds without a request', async () => {
    const calls = mockApi({});
    atomStore.set(groupsAtom, [{ id: 'local', cid: 'room', members } as ChatGroup]);
    const invitation = inviteMembers({ groupId: 'local', selectedMembers: [leo, mia] });
    await expect(invitation).resolves.toEqual({ ok: true });
    expect(calls).toEqual([]);
  });

  test.each([
    ['the group would have too many members', 4, {}, 'LIMIT'],
    ['the server refuses', 3, { [ADD]: { status: 400 } }, 'API'],
  ])('changes nothing when %s', async (_, present, answers, error) => {
    mockApi(answers);
    await expect(invite(present)).resolves.toMatchObject({ ok: false, error });
    expect(getGroups()[0]?.members).toHaveLength(present);
    await expect(readHints()).resolves.toEqual([]);
  });
});

/*
 * Tests groups through HTTP calls against a real test backend that all tests in the file share.
 * The setup signs in one user and reads her roles, from which the tests build their groups. Each
 * test creates its own group, so later tests do not depend on earlier groups, but the groups stay
 * in the shared backend. The helpers return parsed reply bodies, so most tests can compare plain
 * values.
 */
import { startTestBackend } from '../testing/testBackend';
import type { TestBackend, TestClient } from '../testing/testBackend';

let backend: TestBackend;
let anna: TestClient;
/**
 * Filled in `beforeAll`. The tests use the first three entries, so a new user must start with at
 * least three roles.
 */
let roles: { id: string; nickname: string }[];

const conversations = '/v1/chat/conversations';
const toMember = ({ id }: { id: string }) => ({ memberId: id, memberType: 'BOT' });
const readRoles = async (client: TestClient) =>
  (await client.call('POST', '/v1/bot/paginate', {})).body.bots as typeof roles;

beforeAll(async () => {
  backend = await startTestBackend();
  anna = await backend.signIn('anna@example.com');
  roles = await readRoles(anna);
});
afterAll(() => backend.stop());

/**
 * The default for `members` is evaluated at each call, after `beforeAll` has filled `roles`.
 * Fields in `more` override the standard ones because they are spread last.
 */
async function createGroup(members = roles.slice(0, 2), more = {}): Promise<string> {
  const group = { name: 'Friends', members: members.map(toMember), ...more };
  const { body } = await anna.call('POST', `${conversations}/create/group`, group);
  return body.cid;
}
const list = async () =>
  (await anna.call('GET', `${conversations}/query/list?type=GROUP`)).body.conversations;
/**
 * `status` is appended to the URL as it is, so it must be a complete suffix such as
 * `&status=ACTIVE`.
 */
const listMembers = async (cid: string, status = '') =>
  (await anna.call('GET', `${conversations}/members/members?cid=${cid}${status}`)).body.members;

/**
 * Returns the result for the single message, such as 'created', or the numeric HTTP status if the
 * whole request was refused. The client id consists of the group and the sender, so a second
 * message from the same sender in one group would count as existing.
 */
const sendMessage = async (cid: string, senderId: string, senderType = 'BOT') => {
  const message = {
    clientMessageId: `${cid}-${senderId}`,
    clientMessageTs: 1000,
    senderId,
    senderType,
    content: { type: 'text', content: `From ${senderId}` },
  };
  const path = '/v1/chat/sync/messages/batch-import';
  const { status, body } = await anna.call('POST', path, { cid, messages: [message] });
  return status === 200 ? body.results[0].status : status;
};

it('returns a group with its avatar, members and last message', async () => {
  const cid = await createGroup(roles.slice(0, 2), { avatar: `${backend.url}/files/a.jpg` });
  await anna.call('PUT', `${conversations}/manage/info`, { cid, name: 'Night owls' });
  // `roles[0]` is already a member and comes after the new role here. The member list below must
  // still start with it, which shows that adding a member again does not move it.
  await anna.call('POST', `${conversations}/members/members`, {
    cid,
    members: [roles[2], roles[0]].map((role) => toMember(role!)),
  });
  await sendMessage(cid, roles[2]!.id);

  // This test runs first in the file, so its group is the only one in the list and index 0 is
  // certain.
  expect((await list())[0]).toMatchObject({
    cid,
    type: 'GROUP',
    name: 'Night owls',
    avatar: `${backend.url}/files/a.jpg`,
    createdAt: expect.any(Number),
    updatedAt: expect.any(Number),
    lastClientMessageTs: 1000,
    lastMessagePreview: `From ${roles[2]!.id}`,
  });
  // `toEqual` also rejects extra fields, so this fails if the internal row id used for sorting
  // reaches the reply.
  expect(await listMembers(cid)).toEqual(
    roles.slice(0, 3).map(({ id, nickname }) => ({
      memberId: id,
      memberType: 'BOT',
      nickname,
      status: 'ACTIVE',
    })),
  );
});

it('accepts messages of members only, including deleted ones', async () => {
  const client = { nickname: 'Short-lived' };
  const guest = (await anna.call('POST', '/v1/bot', client)).body as (typeof roles)[number];
  const cid = await createGroup([roles[0]!, guest]);
  await anna.call('DELETE', `/v1/bot/${guest.id}`);

  // The deleted role keeps its place in the list and changes only its status. Matching against an
  // array also checks the length.
  expect(await listMembers(cid)).toMatchObject([{ status: 'ACTIVE' }, { status: 'INACTIVE' }]);
  expect(await listMembers(cid, '&status=ACTIVE')).toHaveLength(1);
  expect(await sendMessage(cid, guest.id)).toBe('created');
  // The user has no row among the group's members but may always send to their own group.
  expect(await sendMessage(cid, anna.uid, 'USER')).toBe('created');
  // This role belongs to the user but not to the group. The request itself succeeds with 200, and
  // only the message is reported as failed.
  expect(await sendMessage(cid, roles[1]!.id)).toBe('failed');
});

it('gives no access to roles and groups of other users', async () => {
  const cid = await createGroup();
  const eve = await backend.signIn('eve@example.com');
  const [own] = await readRoles(eve);
  // One role is the caller's own and one is not, so creation must fail even though the first
  // member is valid.
  const foreign = [toMember(own!), toMember(roles[0]!)];
  const attempts: [string, string, object?][] = [
    ['POST', 'create/group', { name: 'Mine', members: foreign }],
    ['POST', 'members/members', { cid, members: [toMember(own!)] }],
    ['GET', `members/members?cid=${cid}`],
    ['PUT', 'manage/info', { cid, name: 'Mine' }],
    ['POST', 'manage/dismiss', { cid }],
  ];
  for (const [method, path, body] of attempts) {
    const reply = await eve.call(method, `${conversations}/${path}`, body);
    // The path is part of both values so that a failed assertion shows which request caused it.
    expect([path, reply.status]).toEqual([path, 404]);
  }
  // An empty list also proves that the refused creation left no group behind, although the
  // conversation is inserted before its members are checked.
  const all = await eve.call('GET', `${conversations}/query/list?type=GROUP`);
  expect(all.body.conversations).toEqual([]);
});

it('can be dismissed, and a repeated request succeeds', async () => {
  const cid = await createGroup();
  // The strings only name the two rounds. Both send the same request, as the app does after a lost
  // response.
  for (const _ of ['the answer is lost', 'again']) {
    const reply = await anna.call('POST', `${conversations}/manage/dismiss`, { cid });
    expect(reply.status).toBe(200);
  }
  expect((await list()).map((group: { cid: string }) => group.cid)).not.toContain(cid);
  // The number 404 means that the whole import was refused, unlike the 'failed' result for a
  // single message.
  expect(await sendMessage(cid, roles[0]!.id)).toBe(404);
  const job = { cid, messages: [{ role: 'user', content: 'Hello' }] };
  expect((await anna.call('POST', '/v1/ai/chat/completions/async', job)).status).toBe(404);
});

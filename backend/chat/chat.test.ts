/*
 * Tests the chat API through requests to one backend that all tests share. `beforeAll` signs in a
 * user and gets one conversation, and the helpers send their requests as that user to that
 * conversation. Messages stay from one test to the next, so tests use separate ranges of
 * `clientMessageTs` and start reading just above their own. Order matters: clearing the chat hides
 * what earlier tests imported, and the last test uses the message that the clearing test adds.
 */
import { startTestBackend } from '../testing/testBackend';
import type { TestBackend, TestClient } from '../testing/testBackend';

let backend: TestBackend;
let anna: TestClient;
let cid: string;
let botId: string;

const text = (content: string) => ({ type: 'text', content });

beforeAll(async () => {
  backend = await startTestBackend();
  anna = await backend.signIn('anna@example.com');
  // An import with an empty body still returns a first result, whose `cid` and `botId` serve all
  // tests below.
  const { body } = await anna.call('POST', '/v1/chat/sync/conversations/batch-import', {});
  ({ cid, botId } = body.results[0]);
});
afterAll(() => backend.stop());

/**
 * The id doubles as the text. `changes` is spread last, so a test can replace any field, for
 * example to send a wrong `senderId`.
 */
const message = (clientMessageId: string, clientMessageTs: number, changes = {}) => ({
  clientMessageId,
  clientMessageTs,
  senderId: anna.uid,
  senderType: 'USER',
  blockedWhenSent: false,
  content: text(clientMessageId),
  ...changes,
});
const importAll = (messages: object[], client = anna) =>
  client.call('POST', '/v1/chat/sync/messages/batch-import', { cid, messages });
/**
 * `loadMoreKey` is either a time, below which the page starts, or the key that the previous page
 * returned.
 */
const readPage = async (loadMoreKey = '', limit = 20) => {
  const query = new URLSearchParams({ cid, loadMoreKey, limit: String(limit) });
  return (await anna.call('GET', `/v1/chat/messages/query/messages/actions?${query}`)).body;
};
const getIds = (page: { messages: { clientMessageId: string }[] }) =>
  page.messages.map(({ clientMessageId }) => clientMessageId);
const changeMessage = (action: string, clientMessageId: string) =>
  anna.call('POST', `/v1/chat/messages/manage/${action}`, { cid, clientMessageId });

it('imports each message once, and reports invalid ones without refusing the others', async () => {
  // A foreign `senderId` and an empty text must fail, while a message in the name of the chat's
  // own role is accepted.
  const good = message('once', 1000);
  const first = await importAll([
    good,
    message('forged', 1001, { senderId: 'somebody-else' }),
    message('shapeless', 1002, { content: { type: 'text', content: '' } }),
    message('role', 1003, { senderId: botId, senderType: 'BOT' }),
  ]);
  expect(first.body.results.map((one: { status: string }) => one.status)).toEqual([
    'created',
    'failed',
    'failed',
    'created',
  ]);
  // The same `clientMessageId` comes again with other content. Apart from `status`, the result
  // must equal the first one, so the id alone decides what counts as a repeat.
  const second = await importAll([{ ...good, content: text('changed') }]);
  expect(second.body.results[0]).toEqual({ ...first.body.results[0], status: 'exists' });
});

it('returns pages from newest to oldest without gaps, even if times are equal', async () => {
  // All five messages have the time 500, so the expected order can only come from the order of
  // import, reversed. Pages of two give 'e' and 'd', then 'c' and 'b', then 'a'. Each page break
  // falls between equal times, where a key made of the time alone would skip or repeat messages.
  await importAll(['a', 'b', 'c', 'd', 'e'].map((id) => message(id, 500)));
  const pages: string[] = [];
  let page = await readPage('501', 2);
  pages.push(...getIds(page));
  // The loop reads to the very start of the chat. A message older than 500 from another test would
  // end up in `pages` and break the comparison.
  while (page.hasMore) {
    page = await readPage(page.loadMoreKey, 2);
    pages.push(...getIds(page));
  }
  expect(pages).toEqual(['e', 'd', 'c', 'b', 'a']);
});

it('edits, recalls, deletes and, for a price, reveals messages', async () => {
  await importAll([message('one', 2000), message('two', 2001)]);
  await anna.call('PUT', '/v1/chat/messages/manage/edit', {
    cid,
    clientMessageId: 'one',
    content: text('edited'),
  });
  await changeMessage('recall', 'one');
  const again = await changeMessage('recall', 'one');
  expect([again.status, again.body.message]).toEqual([400, 'Message already recalled']);

  const balance = async () =>
    (await anna.call('GET', '/v1/assets/detail')).body.asset.balance as number;
  // The balance is taken around both attempts to peek. The first costs 3 and the refused second
  // must cost nothing; if it were charged as well, the difference would be 6.
  const before = await balance();
  await changeMessage('peek', 'one');
  expect((await changeMessage('peek', 'one')).status).toBe(400);
  expect(before - (await balance())).toBe(3);
  await anna.call('DELETE', '/v1/chat/messages/manage/batch', { cid, clientMessageIds: ['two'] });

  // 'two' has the time 2001 and would fill this page of one if it were still there. Getting 'one'
  // from 2000 therefore also proves the deletion, and shows that a recalled message stays in the
  // pages.
  const { messages } = await readPage('2002', 1);
  expect(messages[0]).toMatchObject({
    clientMessageId: 'one',
    content: text('edited'),
    isRecalled: true,
    isPeeked: true,
  });
});

it('lists favorites by type', async () => {
  await importAll([
    message('liked', 2500),
    message('spoken', 2501, {
      content: { type: 'voice_message', content: 'hello', remoteUrl: 'media/x.aac', duration: 3 },
    }),
  ]);
  const path = '/v1/chat/messages/favorites/';
  // 'liked' is added twice, yet the list below must hold two favorites, not three.
  for (const clientMessageId of ['liked', 'spoken', 'liked']) {
    await anna.call('POST', path, { cid, clientMessageId });
  }
  const all = (await anna.call('GET', `${path}?limit=20`)).body.favorites;
  expect(all).toHaveLength(2);
  // A message imported as 'voice_message' is filtered and returned under the type 'AUDIO'.
  const audio = (await anna.call('GET', `${path}?type=AUDIO`)).body.favorites;
  expect(audio).toMatchObject([
    { clientMessageId: 'spoken', message: { type: 'AUDIO', mediaContent: { duration: 3 } } },
  ]);
  await anna.call('DELETE', path, { cid, clientMessageId: 'spoken' });
  // Removing a favorite must leave the message itself in the chat, with only its flag changed.
  expect((await readPage('2502', 2)).messages).toMatchObject([
    { clientMessageId: 'spoken', isFavorited: false },
    { clientMessageId: 'liked', isFavorited: true },
  ]);
});

it('clearing a chat hides its messages, but no later ones from a phone whose clock is slow', async () => {
  const { body } = await anna.call('POST', '/v1/chat/conversations/manage/clear', { cid });
  // This message arrives after the clearing but is dated a minute before it. Hiding messages by
  // their time would lose it, so what counts must be the order of arrival.
  await importAll([message('after', body.clearMessagesTs - 60_000)]);
  expect(getIds(await readPage())).toEqual(['after']);
});

it('stores each memory once', async () => {
  // New roles already have memories. Use a later time, so that this memory is the newest.
  const nextMinute = Date.now() + 60_000;
  const memory = {
    clientMemoryId: 'm1',
    memberId: botId,
    content: 'Likes tea',
    clientMemoryTs: nextMinute,
  };
  await anna.call('POST', '/v1/chat/memories/', { cid, ...memory });
  const again = await anna.call('POST', '/v1/chat/memories/', { cid, ...memory });
  expect(again.body.code).toBe(1500);
  const imported = await anna.call('POST', '/v1/chat/sync/memories/batch-import', {
    cid,
    memories: [memory, { ...memory, clientMemoryId: 'm2', clientMemoryTs: nextMinute + 1 }, {}],
  });
  // 'm1' was stored by the first request, 'm2' is new, and `{}` lacks every field. The invalid
  // entry must not stop the others.
  const statuses = imported.body.results.map((one: { status: string }) => one.status);
  expect(statuses).toEqual(['exists', 'created', 'failed']);
  // 'm2' is one millisecond later than 'm1', so it fills the page of one, and `hasMore` stands for
  // the older memories.
  const query = new URLSearchParams({ cid, memberId: botId, limit: '1' });
  const page = await anna.call('GET', `/v1/chat/memories/?${query}`);
  expect(page.body).toMatchObject({ memories: [{ clientMemoryId: 'm2' }], hasMore: true });
});

it('gives access to a chat, its role and its files to their owner only', async () => {
  const eve = await backend.signIn('eve@example.com');
  // `eve` is signed in and 'after' is still in the chat, so a 404 here comes from neither a
  // missing login nor a missing message.
  const attempts: [string, string, object?][] = [
    ['GET', `/v1/chat/messages/query/messages/actions?cid=${cid}`],
    ['POST', '/v1/chat/sync/messages/batch-import', { cid, messages: [] }],
    ['DELETE', '/v1/chat/messages/manage/batch', { cid, clientMessageIds: ['after'] }],
    ['PUT', '/v1/chat/messages/manage/edit', { cid, clientMessageId: 'after', content: text('x') }],
    ['POST', '/v1/chat/messages/manage/recall', { cid, clientMessageId: 'after' }],
    ['POST', '/v1/chat/messages/favorites/', { cid, clientMessageId: 'after' }],
    ['POST', '/v1/chat/conversations/manage/clear', { cid }],
    ['GET', `/v1/chat/conversations/query/details?cid=${cid}`],
    ['GET', `/v1/chat/memories/?cid=${cid}&memberId=${botId}`],
    ['POST', '/v1/ai/chat/completions/async', { cid, messages: [{ role: 'user', content: 'x' }] }],
    ['GET', `/v1/bot/${botId}`],
    ['PUT', `/v1/bot/${botId}`, { nickname: 'Mine' }],
    ['DELETE', `/v1/bot/${botId}`],
  ];
  for (const [method, path, body] of attempts) {
    // The path is compared along with the status so that a failure shows which request caused it.
    expect([path, (await eve.call(method, path, body)).status]).toEqual([path, 404]);
  }
  // This query takes a list of conversations and leaves out the foreign one instead of answering
  // with an error.
  const previews = await eve.call('POST', '/v1/chat/conversations/query/last-messages', {
    cids: [cid],
  });
  expect(previews.body).toEqual([]);
});

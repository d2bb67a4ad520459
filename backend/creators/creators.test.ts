/*
 * Tests the creator endpoints and the public role list with requests to a backend that is started
 * once. Anna and Ben are accounts shared by all tests, and some tests change them or their roles
 * through the `/testing` routes, so later tests see what earlier ones left behind.
 */
import { startTestBackend } from '../testing/testBackend';
import type { TestBackend, TestClient } from '../testing/testBackend';

let backend: TestBackend;
let anna: TestClient;
let ben: TestClient;

beforeAll(async () => {
  // The `/testing` routes used below exist only with this flag.
  backend = await startTestBackend({ testing: true });
  anna = await backend.signIn('anna@x.org');
  ben = await backend.signIn('ben@x.org');
});
afterAll(() => backend.stop());

interface Listed {
  id: string;
  nickname: string;
  creatorUid: string;
  isPublic: boolean;
}

/**
 * Follows `loadMoreKey` from response to response until one comes back without a key. The small
 * limit forces several pages: 7 matching roles take at least 3 requests. Fields in `query`
 * override the defaults because they are spread last.
 */
async function readAllPages(client: TestClient, query: object = {}): Promise<Listed[]> {
  const bots: Listed[] = [];
  let loadMoreKey = '';
  do {
    const request = { limit: 3, loadMoreKey, ...query };
    const { body } = await client.call('POST', '/v1/bot/creator/paginate', request);
    bots.push(...body.bots);
    ({ loadMoreKey } = body);
  } while (loadMoreKey);
  return bots;
}

const publish = async (nickname: string) =>
  (await anna.call('POST', '/v1/bot', { nickname, creationMode: 'PROFESSIONAL' })).body.id;

it('lists each role once, or only the popular ones', async () => {
  const ids = (await readAllPages(anna, { languageCode: 'en' })).map(({ id }) => id);
  expect(new Set(ids).size).toBe(ids.length);
  const popular = await readAllPages(anna, { languageCode: 'en', categoryCodes: ['POPULAR'] });
  expect(popular.length).toBeGreaterThan(0);
  expect(popular.length).toBeLessThan(ids.length);
});

it('only the creator sees roles that are hidden or under review', async () => {
  // The calls are awaited one after another, so Hidden is the oldest role and Open the newest. The
  // order expected from `readOwn` is the reverse.
  const [hidden, pending, open] = [
    await publish('Hidden'),
    await publish('New'),
    await publish('Open'),
  ];
  await backend.send('POST', '/testing/role-standing', { botId: hidden, isPublic: false });
  const reviewStatus = 'INITIAL_REVIEW_PENDING';
  await backend.send('POST', '/testing/role-standing', {
    botId: pending,
    reviewStatus,
    canEdit: false,
  });

  await anna.call('POST', '/v1/ai/chat/completions/async', {
    botTemplateId: hidden,
    botSettingVersion: 1,
    messages: [{ role: 'user', content: 'Hi' }],
  });

  // Wait until the server has counted the chat with the hidden role. Creators see their newest role
  // first, even if an older role has more chats.
  const readOwn = async () => (await anna.call('GET', '/v1/creator/me/bots')).body.bots;
  let own = await readOwn();
  while (!own.some((bot: { chatRoundCount: number }) => bot.chatRoundCount)) own = await readOwn();
  // For arrays, `toMatchObject` also compares the length, so Anna must have exactly these three
  // roles.
  expect(own).toMatchObject([
    { id: open, isPublic: true, canEdit: true },
    { id: pending, reviewStatus, canEdit: false },
    { id: hidden, isPublic: false, creatorUid: anna.uid },
  ]);
  const visibleRoles = (await ben.call('GET', `/v1/creator/bots?uid=${anna.uid}`)).body.bots;
  expect(visibleRoles.map(({ id }: Listed) => id)).toEqual([open]);
  // The public list leaves out the hidden role even when its own creator asks.
  expect((await readAllPages(anna)).some(({ id }) => id === hidden)).toBe(false);
});

it('tests can turn an account into one that is no creator', async () => {
  await backend.send('POST', '/testing/creator-status', { email: 'ben@x.org', status: 'NONE' });
  expect((await ben.call('GET', '/v1/creator/me')).body).toMatchObject({ status: 'NONE' });
  // Anna's unchanged status shows that the update did not reach her account.
  expect((await anna.call('GET', '/v1/creator/me')).body).toMatchObject({ status: 'ACTIVE' });
});

/*
 * Tests the template routes through real requests: the list with its pages, the links to shared
 * roles, and single templates. All tests use one backend and one signed-in user, and take their
 * ids from the lists that the server returns.
 */
import { startTestBackend } from '../testing/testBackend';
import type { TestBackend, TestClient } from '../testing/testBackend';

const ITEMS = '/v2/data-proxy/datasets/role_templates/items';
let backend: TestBackend;
let user: TestClient;

beforeAll(async () => {
  backend = await startTestBackend();
  user = await backend.signIn('anna@example.com');
});
afterAll(() => backend.stop());

const list = async (query: string) => (await user.call('GET', `${ITEMS}?${query}`)).body;

it('returns each template of a language once, in pages', async () => {
  const whole = await list('language=ind');
  expect(whole.pagination).toMatchObject({ page: 1, hasMore: false });
  // With more than three templates, the loop below needs at least two pages of three.
  expect(whole.data.length).toBeGreaterThan(3);

  const ids: string[] = [];
  // Follows `hasMore` as a client would, and stops after the first page that reports no more.
  for (let page = 1, hasMore = true; hasMore; page += 1) {
    const part = await list(`language=ind&pageSize=3&page=${page}`);
    expect(part.pagination.page).toBe(page);
    ids.push(...part.data.map((item: { templateId: string }) => item.templateId));
    hasMore = part.pagination.hasMore;
  }
  // Comparing the ids in order reveals templates that are missing, repeated or moved between
  // pages.
  expect(ids).toEqual(whole.data.map((item: { templateId: string }) => item.templateId));
  expect((await list('language=ja')).data[0].intro).not.toBe(whole.data[0].intro);
});

it('links to shared roles lead to the right page of the app', async () => {
  const [template] = (await list('language=en')).data;
  const [published] = (await user.call('POST', '/v1/bot/creator/paginate', {})).body.bots;
  const open = async (id: string) => {
    // Links carry the id's bytes in base64url instead of hex, which is shorter: "ff00" becomes
    // "_wA".
    const encoded = Buffer.from(id, 'hex').toString('base64url');
    const { body } = await backend.send('GET', `/role/?botId=${encoded}`);
    // Takes the first link of the HTML page. Its "&amp;" must become "&" again, or the parameters
    // after the first would get wrong names.
    const target = new URL(/href="(.*?)"/.exec(body)![1]!.replaceAll('&amp;', '&'), backend.url);
    expect(target.searchParams.get('from')).toBe('web');
    expect(target.searchParams.get('source_url')).toBe(`${backend.url}/role/?botId=${encoded}`);
    return target;
  };
  // The same kind of link must lead to different pages: a template opens by `templateId`, a user's
  // published role by `botId`.
  const ready = await open(template.templateId);
  expect(ready.pathname).toBe('/discover-role/detail');
  expect(ready.searchParams.get('templateId')).toBe(template.templateId);
  const creators = await open(published.id);
  expect(creators.pathname).toBe('/discover-role/creator-detail');
  expect(creators.searchParams.get('botId')).toBe(published.id);
});

it('returns a single template, which can also be opened as a role', async () => {
  const [first] = (await list('language=en')).data;
  const { body } = await user.call('GET', `${ITEMS}/${first.templateId}`);
  expect(body.data).toMatchObject({ name: first.name, greeting: first.greeting });
  const own = await user.call('POST', '/v1/bot/', {
    nickname: first.name,
    templateId: first.templateId,
  });
  expect(own.body.templateId).toBe(first.templateId);
  // The role route accepts a template's id too, and there the name is called `nickname`.
  const source = await user.call('GET', `/v1/bot/${first.templateId}`);
  expect(source.body).toMatchObject({ nickname: first.name, avatar: first.avatar });
  // An unknown id gives a successful answer with null, not an error.
  expect((await user.call('GET', `${ITEMS}/unknown`)).body).toEqual({ data: null });
});

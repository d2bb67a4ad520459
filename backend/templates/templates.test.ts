import { startTestBackend } from '../testing/testBackend';
import type { Client, TestBackend } from '../testing/testBackend';

const ITEMS = '/v2/data-proxy/datasets/role_templates/items';
let backend: TestBackend;
let user: Client;

beforeAll(async () => {
  backend = await startTestBackend();
  user = await backend.signIn('anna@example.com');
});
afterAll(() => backend.stop());

const list = async (query: string) => (await user.call('GET', `${ITEMS}?${query}`)).body;

it('gives every template of a language once, page by page', async () => {
  const whole = await list('language=ind');
  expect(whole.pagination).toMatchObject({ page: 1, hasMore: false });
  expect(whole.data.length).toBeGreaterThan(4);

  const ids: string[] = [];
  for (let page = 1, hasMore = true; hasMore; page += 1) {
    const part = await list(`language=ind&pageSize=3&page=${page}`);
    expect(part.pagination.page).toBe(page);
    ids.push(...part.data.map((item: { templateId: string }) => item.templateId));
    hasMore = part.pagination.hasMore;
  }
  expect(ids).toEqual(whole.data.map((item: { templateId: string }) => item.templateId));
  expect((await list('language=ja')).data[0].intro).not.toBe(whole.data[0].intro);
});

it('gives one template, which is also known as a role', async () => {
  const [first] = (await list('language=en')).data;
  const { body } = await user.call('GET', `${ITEMS}/${first.templateId}`);
  expect(body.data).toMatchObject({ name: first.name, greeting: first.greeting });
  const own = await user.call('POST', '/v1/bot/', {
    nickname: first.name,
    templateId: first.templateId,
  });
  expect(own.body.templateId).toBe(first.templateId);
  expect((await user.call('GET', `${ITEMS}/unknown`)).body).toEqual({ data: null });
});

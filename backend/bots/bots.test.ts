import { startTestBackend } from '../testing/testBackend';
import type { TestBackend, TestClient } from '../testing/testBackend';

let backend: TestBackend;
let anna: TestClient;

beforeAll(async () => {
  backend = await startTestBackend();
  anna = await backend.signIn('anna@example.com');
});
afterAll(() => backend.stop());

it('creating a role again with the same client id updates it', async () => {
  const create = async (nickname: string) =>
    (await anna.call('POST', '/v1/bot', { clientBotId: 'mine', nickname })).body;
  const created = await create('Before');
  const updated = await create('After');
  expect(updated).toMatchObject({ id: created.id, nickname: 'After' });
  expect((await create('After')).settingVersion).toBe(updated.settingVersion);
  // Shared links store each pair of hexadecimal digits of the id as one byte, so the id must
  // consist of such pairs.
  expect(created.id).toMatch(/^([0-9a-f]{2})+$/);
  // Roles in professional mode are public, so this change publishes the role.
  const newFields = { clientBotId: 'mine', nickname: 'After', creationMode: 'PROFESSIONAL' };
  expect((await anna.call('POST', '/v1/bot', newFields)).body.isPublic).toBe(true);
});

it('only the owner of a role sees when its chat was pinned', async () => {
  const role = { clientBotId: 'pinned', nickname: 'P', creationMode: 'PROFESSIONAL' };
  const { id } = (await anna.call('POST', '/v1/bot', role)).body;
  const read = async (client: TestClient) =>
    (await client.call('GET', `/v1/bot/${id}`)).body.pinnedAt;
  await anna.call('POST', '/v1/bot/pin', { botId: id });
  expect(await read(anna)).toEqual(expect.any(Number));
  expect(await read(await backend.signIn('ben@example.com'))).toBeUndefined();
  await anna.call('POST', '/v1/bot/unpin', { botId: id });
  expect(await read(anna)).toBeNull();
});

it('hides images on other servers from everybody but the owner', async () => {
  const ownImage = `${backend.url}/storage/demo/studio.jpg`;
  const foreignImage = 'https://example.com/pixel.png';
  const images = { avatar: foreignImage, backgroundImages: [ownImage, foreignImage] };
  const role = { nickname: 'P', creationMode: 'PROFESSIONAL', ...images };
  const { id } = (await anna.call('POST', '/v1/bot', role)).body;
  const ben = await backend.signIn('ben@example.com');
  const visibleRole = (await ben.call('GET', `/v1/bot/${id}`)).body;
  expect(visibleRole).toMatchObject({ avatar: '', backgroundImages: [ownImage] });
  expect((await anna.call('GET', `/v1/bot/${id}`)).body).toMatchObject(images);
});

it.each(['1.5', '-1', '9'.repeat(30), 'x'])('refuses the list position "%s"', async (key) => {
  const reply = await anna.call('POST', '/v1/bot/creator/paginate', { loadMoreKey: key });
  expect(reply.status).toBe(400);
});

it('lists refused words as the user wrote them', async () => {
  const text = 'A Forbidden Word, and one more forbidden word';
  const { body } = await anna.call('POST', '/v1/ai/text/check', { text });
  expect(body).toEqual({ isApproved: false, hint: ['Forbidden Word', 'forbidden word'] });
});

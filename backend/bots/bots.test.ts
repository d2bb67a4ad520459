import { startTestBackend } from '../testing/testBackend';
import type { Client, TestBackend } from '../testing/testBackend';

let backend: TestBackend;
let anna: Client;

beforeAll(async () => {
  backend = await startTestBackend();
  anna = await backend.signIn('anna@example.com');
});
afterAll(() => backend.stop());

it('creating a role again with the same client id updates it', async () => {
  const create = async (nickname: string) =>
    (await anna.call('POST', '/v1/bot', { clientBotId: 'mine', nickname })).body;
  const first = await create('Before');
  const second = await create('After');
  expect(second).toMatchObject({ id: first.id, nickname: 'After' });
  expect((await create('After')).settingVersion).toBe(second.settingVersion);
  // Links to a role encode its id, which must therefore be hexadecimal.
  expect(first.id).toMatch(/^([0-9a-f]{2})+$/);
  // Creating the role again in professional mode publishes it.
  const told = { clientBotId: 'mine', nickname: 'After', creationMode: 'PROFESSIONAL' };
  expect((await anna.call('POST', '/v1/bot', told)).body.isPublic).toBe(true);
});

it('only the owner of a role sees when its chat was pinned', async () => {
  const role = { clientBotId: 'pinned', nickname: 'P', creationMode: 'PROFESSIONAL' };
  const { id } = (await anna.call('POST', '/v1/bot', role)).body;
  const read = async (client: Client) => (await client.call('GET', `/v1/bot/${id}`)).body.pinnedAt;
  await anna.call('POST', '/v1/bot/pin', { botId: id });
  expect(await read(anna)).toEqual(expect.any(Number));
  expect(await read(await backend.signIn('ben@example.com'))).toBeUndefined();
  await anna.call('POST', '/v1/bot/unpin', { botId: id });
  expect(await read(anna)).toBeNull();
});

it('hides images on other servers from everybody but the owner', async () => {
  const mine = `${backend.url}/storage/demo/studio.jpg`;
  const foreign = 'https://example.com/pixel.png';
  const pictures = { avatar: foreign, backgroundImages: [mine, foreign] };
  const role = { nickname: 'P', creationMode: 'PROFESSIONAL', ...pictures };
  const { id } = (await anna.call('POST', '/v1/bot', role)).body;
  const ben = await backend.signIn('ben@example.com');
  const seen = (await ben.call('GET', `/v1/bot/${id}`)).body;
  expect(seen).toMatchObject({ avatar: '', backgroundImages: [mine] });
  expect((await anna.call('GET', `/v1/bot/${id}`)).body).toMatchObject(pictures);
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

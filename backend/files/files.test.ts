import { startTestBackend } from '../testing/testBackend';
import type { TestClient } from '../testing/testBackend';

let backend: Awaited<ReturnType<typeof startTestBackend>>;
beforeAll(async () => {
  backend = await startTestBackend();
});
afterAll(() => backend.stop());

async function upload(client: TestClient, content: string) {
  const path = '/qiniu/provision?type=IMAGE&corvel-project-id=x';
  const form = new FormData();
  const file = new Blob([Buffer.from(content, 'latin1')], { type: 'image/jpeg' });
  form.append('file', file as never, 'a "good" one.jpg');
  form.append('token', (await client.call('GET', path)).body.token);
  const reply = await fetch(`${backend.url}/storage/upload`, { method: 'POST', body: form });
  return (await reply.json()).file;
}

it('serves an image with its real type, not with the one that the app has declared', async () => {
  const anna = await backend.signIn('anna@example.com');
  for (const [content, ext, type] of [
    ['GIF89a', 'gif', 'image/gif'],
    ['\x89PNG\r\n', 'png', 'image/png'],
    ['RIFF\n\n\n\nWEBPVP8', 'webp', 'image/webp'],
    ['\0\0\0\x18ftypheic', 'heic', 'image/heic'],
    ['\r\n--\r\n\r\nanything\xff\r\n', 'jpg', 'image/jpeg'],
  ] as const) {
    const file = await upload(anna, content);
    expect(file.ext).toBe(ext);
    const stored = await fetch(`${backend.url}/storage/${file.key}`);
    expect(stored.headers.get('content-type')).toBe(type);
    expect(Buffer.from(await stored.arrayBuffer()).toString('latin1')).toBe(content);
  }
});

it('creates one sticker for an image, and deletes the image with the sticker unless it is used elsewhere', async () => {
  const anna = await backend.signIn('anna@example.com');
  const { key } = await upload(anna, 'hat');
  const add = async () => (await anna.call('POST', '/v1/emoji/upload', { key, name: 'Hat' })).body;
  const { image } = await add();
  const statuses: number[] = [];
  for (const avatar of [image, 'https://example.com/face.png']) {
    await anna.call('PATCH', '/v1/user/profile', { avatar });
    await add();
    const stickers = (await anna.call('GET', '/v1/emoji/list')).body as { image: string }[];
    expect(stickers.filter((sticker) => sticker.image === image)).toHaveLength(1);
    for (const sticker of stickers) await anna.call('POST', '/v1/emoji/delete', sticker);
    statuses.push((await fetch(image)).status);
  }
  expect(statuses).toEqual([200, 404]);
});

it('deletes the files of a deleted account, except those that other users still need', async () => {
  const [carla, dan] = [
    await backend.signIn('c@example.com'),
    await backend.signIn('d@example.com'),
  ];
  const getAddress = async (content: string) =>
    `${backend.url}/storage/${(await upload(carla, content)).key}`;
  const [face, secret] = [await getAddress('face'), await getAddress('secret')];
  await carla.call('PATCH', '/v1/user/profile', { avatar: secret });
  await dan.call('POST', '/v1/bot', { nickname: 'Noa', avatar: face });
  await carla.call('POST', '/v1/auth/cancelAccount', { delaySeconds: 0 });
  await backend.signIn('d@example.com');
  const statuses = await Promise.all(
    [face, secret].map(async (file) => (await fetch(file)).status),
  );
  expect(statuses).toEqual([200, 404]);
});

import { startTestBackend } from '../testing/testBackend';

let backend: Awaited<ReturnType<typeof startTestBackend>>;
beforeAll(async () => {
  backend = await startTestBackend();
});
afterAll(() => backend.stop());

it('serves a picture as what it is, and not as what the app calls it', async () => {
  const anna = await backend.signIn('anna@example.com');
  const path = '/qiniu/provision?type=IMAGE&corvel-project-id=x';
  const upload = async (content: string) => {
    const form = new FormData();
    const file = new Blob([Buffer.from(content, 'latin1')], { type: 'image/jpeg' });
    form.append('file', file as never, 'avatar.jpg');
    form.append('token', (await anna.call('GET', path)).body.token);
    const reply = await fetch(`${backend.url}/storage/upload`, { method: 'POST', body: form });
    return (await reply.json()).file;
  };

  for (const [content, ext, type] of [
    ['GIF89a', 'gif', 'image/gif'],
    ['\x89PNG\r\n', 'png', 'image/png'],
    ['RIFF\n\n\n\nWEBPVP8', 'webp', 'image/webp'],
    ['\0\0\0\x18ftypheic', 'heic', 'image/heic'],
    ['anything', 'jpg', 'image/jpeg'],
  ] as const) {
    const file = await upload(content);
    expect(file.ext).toBe(ext);
    const stored = await fetch(`${backend.url}/storage/${file.key}`);
    expect(stored.headers.get('content-type')).toBe(type);
  }
});

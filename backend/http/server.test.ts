import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs';
import { get } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { PortTakenError, startBackend } from '../index';
import { startTestBackend } from '../testing/testBackend';
import type { TestBackend } from '../testing/testBackend';

let backend: TestBackend;
const root = mkdtempSync(join(tmpdir(), 'ombrin-web-'));
const webDir = join(root, 'dist');

beforeAll(async () => {
  mkdirSync(join(webDir, '_expo'), { recursive: true });
  writeFileSync(join(root, 'secret.json'), '{}');
  writeFileSync(join(webDir, 'index.html'), '<title>Ombrin</title>');
  writeFileSync(join(webDir, '_expo', 'app-1a2b.js'), 'let a = 1;'.repeat(500));
  writeFileSync(join(webDir, 'database.wasm'), 'wasm');
  backend = await startTestBackend({ webDir, testing: true });
});
afterAll(() => backend.stop());

describe('the web app', () => {
  it.each([
    ['/', 'text/html; charset=utf-8', 'no-cache'],
    ['/chat/group?id=1', 'text/html; charset=utf-8', 'no-cache'],
    ['/_expo/app-1a2b.js', 'text/javascript; charset=utf-8', 'public, max-age=31536000, immutable'],
    ['/database.wasm', 'application/wasm', 'no-cache'],
  ])('serves %s as %s', async (path, type, caching) => {
    const { status, headers } = await backend.send('GET', path);
    expect([status, headers.get('content-type'), headers.get('cache-control')]).toEqual([
      200,
      type,
      caching,
    ]);
  });

  it.each([
    '/privacy',
    '/payment-agreement-en',
    '/en/share',
    '/sticker-artists/little-cloud',
    '/feedback-next/ombrinlocal0?version=1',
  ])('serves a page of the backend, not the web app, at %s', async (path) => {
    const page = await fetch(backend.url + path);
    expect(page.status).toBe(200);
    expect(await page.text()).not.toContain('<title>Ombrin</title>');
  });

  it('compresses text, and does not send unchanged files again', async () => {
    const url = `${backend.url}/_expo/app-1a2b.js`;
    const compressed = await fetch(url, { headers: { 'accept-encoding': 'br' } });
    expect(compressed.headers.get('content-encoding')).toBe('br');
    expect(Number(compressed.headers.get('content-length'))).toBeLessThan(200);
    expect(await compressed.text()).toHaveLength(5000);
    const etag = compressed.headers.get('etag') ?? '';
    const again = await fetch(url, { headers: { 'accept-encoding': 'br', 'if-none-match': etag } });
    expect(again.status).toBe(304);
  });

  it.each([
    '/missing.js',
    '/v1/unknown',
    '/api/unknown',
    '/..%2fsecret.json',
    '/storage/..%2f/x.db',
  ])('answers 404 for %s', async (path) =>
    expect((await backend.send('GET', path)).status).toBe(404),
  );
});

it('accepts one upload for each token', async () => {
  const anna = await backend.signIn('anna@example.com');
  const provision = async (type: string) =>
    (await anna.call('GET', `/qiniu/provision?type=${type}&corvel-project-id=x`)).body.token;
  const upload = async (token: string, type: string) => {
    const form = new FormData();
    form.append('file', new Blob(['content'], { type }) as never, 'avatar.jpg');
    form.append('token', token);
    const reply = await fetch(`${backend.url}/storage/upload`, { method: 'POST', body: form });
    return { status: reply.status, body: await reply.json() };
  };

  const token = await provision('IMAGE');
  const { body } = await upload(token, 'image/jpeg');
  expect(body).toMatchObject({ success: true, file: { size: 7 } });
  const stored = await fetch(`${backend.url}/storage/${body.file.key}`);
  expect([stored.headers.get('content-type'), await stored.text()]).toEqual([
    'image/jpeg',
    'content',
  ]);
  expect((await upload(token, 'image/jpeg')).status).toBe(401);
  for (const type of ['text/html', 'constructor']) {
    expect((await upload(await provision('IMAGE'), type)).status).toBe(400);
  }
  const sound = await upload(await provision('MEDIA'), 'video/quicktime');
  expect(sound.body.file.key).toMatch(/\.mov$/);

  const backup = await upload(await provision('OTHER'), 'application/json');
  await anna.call('POST', '/v1/files/manage/upload', backup.body.file);
  const { files } = (await anna.call('GET', '/v1/files/query/paginate')).body;
  expect(files).toMatchObject([{ url: `${backend.url}/storage/${backup.body.file.key}` }]);
});

it.each([
  ['bytes=0-3', 206, 'bytes 0-3/'],
  ['bytes=10-', 206, 'bytes 10-'],
  ['bytes=-5', 206, 'bytes '],
  ['bytes=99999999-', 416, 'bytes */'],
  ['lines=1-2', 200, ''],
])('returns the range "%s" of a sound', async (range, status, part) => {
  const url = `${backend.url}/storage/voices/m001.mp3`;
  const whole = Buffer.from(await (await fetch(url)).arrayBuffer());
  const reply = await fetch(url, { headers: { range } });
  expect(reply.status).toBe(status);
  expect(reply.headers.get('content-range') ?? '').toContain(part);
  const [, from, to] = /(\d*)-(\d*)/.exec(range) ?? [];
  const expected = from
    ? whole.subarray(Number(from), to ? Number(to) + 1 : undefined)
    : whole.subarray(-Number(to));
  const content = Buffer.from(await reply.arrayBuffer());
  if (status === 206) expect(content.equals(expected)).toBe(true);
  if (status === 200) expect(content.equals(whole)).toBe(true);
});

describe('faults', () => {
  const ask = () => backend.send('POST', '/api/configs/dynamicGet', { keys: [] });

  it('fail the requested number of times', async () => {
    const fault = { path: '/api/*', status: 503, body: { message: 'Down' }, times: 2 };
    await backend.send('POST', '/testing/faults', fault);
    const statuses = [await ask(), await ask(), await ask()].map(({ status }) => status);
    expect(statuses).toEqual([503, 503, 200]);
  });

  it('can lose the response after handling the request', async () => {
    const ben = await backend.signIn('ben@example.com');
    await backend.send('POST', '/testing/faults', { path: '/v1/user/profile', loseAnswer: true });
    await expect(ben.call('PATCH', '/v1/user/profile', { nickname: 'Ben' })).rejects.toThrow();
    expect((await ben.call('GET', '/v1/user/profile')).body.nickname).toBe('Ben');
  });

  it('and sign-in codes are not accessible without the setting', async () => {
    const closed = await startTestBackend();
    const reply = await closed.send('GET', '/testing/sign-in-code?address=anna@example.com');
    expect(reply.status).toBe(404);
    await closed.stop();
  });

  it('and sign-in codes are not accessible to web pages whose domain resolves to this machine', async () => {
    const askAs = (host: string) =>
      new Promise<number | undefined>((resolve) => {
        const url = `${backend.url}/testing/sign-in-code?address=anna@example.com`;
        get(url, { headers: { host } }, (reply) => resolve(reply.resume().statusCode));
      });
    expect(await askAs('localhost:8080')).toBe(200);
    expect(await askAs('pages.example.com:8080')).toBe(404);
  });
});

it('refuses bodies that are too large or not JSON', async () => {
  const path = '/api/configs/dynamicGet';
  const large = await backend.send('POST', path, { keys: ['x'.repeat(2_000_000)] });
  expect(large.status).toBe(413);
  const broken = await fetch(backend.url + path, { method: 'POST', body: '{' });
  expect(broken.status).toBe(400);
});

it('only lets web pages on this machine read the tokens', async () => {
  const from = async (origin: string) =>
    (await fetch(backend.url, { method: 'OPTIONS', headers: { origin } })).headers;
  const localOrigin = await from('http://localhost:8081');
  expect(localOrigin.get('access-control-allow-origin')).toBe('http://localhost:8081');
  expect(localOrigin.get('access-control-expose-headers')).toContain('x-zarp-access-token');
  expect((await from('https://example.com')).get('access-control-allow-origin')).toBeNull();
});

it('reports a port that is taken', async () => {
  const port = Number(new URL(backend.url).port);
  const second = startBackend({ port, dataDir: join(root, 'data'), quiet: true });
  await expect(second).rejects.toEqual(new PortTakenError(port));
});

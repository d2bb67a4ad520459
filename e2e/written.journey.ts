import assert from 'node:assert/strict';
import { readFileSync } from 'node:fs';
import path from 'node:path';
import { after, afterEach, before, test } from 'node:test';
import { type Phone, World } from './support/world';

let world: World;
before(async () => {
  world = await World.open();
});
afterEach(() => world.clearFaults());
after(() => world.close());

/** Loads the page anew. Until the answer is called, the message database does not come. */
async function reloadWithoutDatabase({ page }: Phone): Promise<() => Promise<void>> {
  let bring = () => {};
  const isWanted = new Promise<void>((resolve) => (bring = resolve));
  await page.route('**/*.wasm', async (route) => {
    await isWanted;
    await route.continue().catch(() => undefined);
  });
  await page.reload();
  return async () => {
    bring();
    await page.unroute('**/*.wasm');
  };
}

async function choose({ page }: Phone, words: string, entry: string): Promise<void> {
  const bubble = page.getByText(words, { exact: true }).filter({ visible: true }).last();
  await bubble.click({ button: 'right' });
  await page.getByRole('menuitem', { name: entry, exact: true }).click();
}

async function edit(phone: Phone, words: string, better: string): Promise<void> {
  await choose(phone, words, 'Edit');
  await phone.page.getByLabel('Edit message').last().fill(better);
  await phone.press('Save');
  await phone.sees(better);
}

test('what is edited and deleted before the database is there stays so', async () => {
  const email = 'pia@example.com';
  const phone = await world.phone();
  await phone.signIn(email);
  await fetch(`${world.url}/testing/beta-user`, {
    method: 'POST',
    body: JSON.stringify({ email }),
  });
  await phone.openChat('Noa');
  for (const text of ['Old words', 'A slip']) {
    const before = (await phone.bubblesOf('Noa')).length;
    await phone.say(text);
    await phone.hears('Noa', before);
  }
  await phone.page.waitForTimeout(3000);

  // What is shown comes from the server, and one message is nowhere but in the queue.
  const bringDatabase = await reloadWithoutDatabase(phone);
  await phone.sees('Old words');
  await phone.say('Just written');
  await edit(phone, 'Old words', 'Better words');
  await edit(phone, 'Just written', 'Written better');
  await choose(phone, 'A slip', 'Delete');
  await phone.page.getByText('A slip', { exact: true }).waitFor({ state: 'detached' });
  await phone.page.reload();
  await bringDatabase();

  const finds = async (reader: Phone) => {
    await reader.sees('Better words');
    await reader.sees('Written better');
    const own = await reader.bubblesOf('Me');
    assert.match(own.join('\n'), /^[^]*Better words[^]*Written better[^]*$/);
    assert.equal(own.length, 2);
  };
  await finds(phone);
  await phone.page.waitForTimeout(5000);
  await phone.page.reload();
  await finds(phone);
  const other = await world.phone();
  await other.signIn(email);
  await other.openChat('Noa');
  await finds(other);
});

const photo = readFileSync(path.join(__dirname, '../backend/seed/pictures/paper-moon.jpg'));
const PLACE = 'GPS 48.2082 N 16.3738 E';
const place = Buffer.from(`Exif\0\0${PLACE}`);
/** The picture as a camera writes it, with the place in front of the pixels. */
const taken = Buffer.concat([
  photo.subarray(0, 2),
  Buffer.from([0xff, 0xe1, 0, place.length + 2]),
  place,
  photo.subarray(2),
]);

/**
 * When the page is loaded anew: after an answer of the server, or after the choice. A browser takes a
 * moment to keep the picture itself.
 */
const MOMENTS: [since: string | undefined, wait: number][] = [
  [undefined, 300],
  ['/v1/ai/image/check', 0],
  ['/v1/ai/image/understand/async', 0],
  ['/v1/ai/image/understand/details', 0],
  ['/v1/ai/image/understand/details', 30],
];

test('a picture is described once, and nobody learns where it was taken', async () => {
  const phone = await world.phone();
  const { page } = phone;
  const keys: string[] = [];
  /** What is ordered by the same key is the same job. */
  const jobs = new Set<string>();
  const questions: string[] = [];
  page.on('request', (request) => {
    if (request.url().endsWith('/completions/async')) questions.push(request.postData() ?? '');
    if (request.url().endsWith('/image/understand/async')) {
      const { idempotencyKey } = JSON.parse(request.postData()!);
      assert(idempotencyKey);
      jobs.add(idempotencyKey);
    }
  });
  page.on('response', async (response) => {
    const body = (await response.json().catch(() => undefined)) as
      { file?: { key?: string } } | undefined;
    if (body?.file?.key) keys.push(body.file.key);
  });
  await phone.signIn('rosa@example.com');
  await phone.openChat('Noa');
  await phone.hears('Noa', 0);
  await page.waitForTimeout(3000);

  for (const [round, [since, wait]] of MOMENTS.entries()) {
    const answered = questions.length;
    await phone.press('More options');
    const chooser = page.waitForEvent('filechooser');
    await phone.press('Image');
    const isThere = since && page.waitForResponse((response) => response.url().includes(since));
    await (await chooser).setFiles({ name: `${round}.jpg`, mimeType: 'image/jpeg', buffer: taken });
    const rows = page.getByRole('group', { name: 'Me', exact: true });
    await rows.nth(round).waitFor();
    if (isThere) await isThere;
    await page.waitForTimeout(wait);
    await page.reload();
    await rows.nth(round).waitFor();
    const retry = page.getByRole('button', { name: 'Not sent. Try again.' });
    // What was cut off waits for a press, and what is understood is answered by itself.
    for (let tries = 0; questions.length === answered; tries += 1) {
      assert(tries < 300, `Nobody answers: ${since} ${wait}`);
      if (await retry.isVisible()) await retry.click().catch(() => undefined);
      await page.waitForTimeout(200);
    }
    assert.match(questions.at(-1)!, /a photo that I took/, `${since} ${wait}`);
    await page.getByLabel('Noa is typing').waitFor({ state: 'detached' });
    await page.waitForTimeout(1000);
    // An order that a reload cuts off goes out again, with the key under which it is paid once.
    const orders = questions.slice(answered).map((body) => JSON.parse(body).idempotencyKey);
    assert.equal(new Set(orders).size, 1, `${since} ${wait}`);
    assert.equal(jobs.size, round + 1, `${since} ${wait}`);
  }
  assert(keys.length >= MOMENTS.length);
  for (const key of keys) {
    const stored = await fetch(`${world.url}/storage/${key}`);
    assert(stored.ok);
    assert(!Buffer.from(await stored.arrayBuffer()).includes(PLACE));
  }
});

test('a voice is paid for once, whenever the page is loaded anew', async () => {
  const phone = await world.phone();
  const { page } = phone;
  await phone.signIn('tess@example.com');
  await phone.openChat('Noa');
  const SPEECH = '/v1/ai/chat/tts/async';
  const voices = page.getByRole('button', { name: /^Voice \d/ });
  for (const [round, wait] of [0, 20, 300].entries()) {
    const isOrdered =
      round === 0
        ? page.waitForRequest((request) => request.url().includes(SPEECH))
        : page.waitForResponse((response) => response.url().includes(SPEECH));
    await phone.say('Send me a voice message');
    await isOrdered;
    await page.waitForTimeout(wait);
    await page.reload();
    await voices.nth(round).waitFor();
    await page.waitForTimeout(6000);
  }
  await page.goto(`${world.url}/more/bill`);
  await phone.sees('Private chat - Voice message');
  const bills = page.getByText('Private chat - Voice message', { exact: true });
  assert.equal(await bills.count(), 3);
});

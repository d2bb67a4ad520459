import assert from 'node:assert/strict';
import { readFileSync } from 'node:fs';
import path from 'node:path';
import { after, afterEach, before, test } from 'node:test';
import { type SimulatedPhoneInBrowser, TestBackendAndBrowser } from './support/world';

let world: TestBackendAndBrowser;
before(async () => {
  world = await TestBackendAndBrowser.open();
});
afterEach(() => world.clearFaults());
after(() => world.close());

/** Reloads the page and blocks the message database until the returned function is called. */
async function reloadWithBlockedDatabase({
  page,
}: SimulatedPhoneInBrowser): Promise<() => Promise<void>> {
  let unblock = () => {};
  const isUnblocked = new Promise<void>((resolve) => (unblock = resolve));
  await page.route('**/*.wasm', async (route) => {
    await isUnblocked;
    await route.continue().catch(() => undefined);
  });
  await page.reload();
  return async () => {
    unblock();
    await page.unroute('**/*.wasm');
  };
}

async function chooseFromMessageMenu(
  { page }: SimulatedPhoneInBrowser,
  words: string,
  entry: string,
): Promise<void> {
  const bubble = page.getByText(words, { exact: true }).filter({ visible: true }).last();
  await bubble.click({ button: 'right' });
  await page.getByRole('menuitem', { name: entry, exact: true }).click();
}

async function editMessage(
  phone: SimulatedPhoneInBrowser,
  words: string,
  newText: string,
): Promise<void> {
  await chooseFromMessageMenu(phone, words, 'Edit');
  await phone.page.getByLabel('Edit message').last().fill(newText);
  await phone.press('Save');
  await phone.waitForText(newText);
}

test('messages edited and deleted before the database has loaded stay edited and deleted', async () => {
  const email = 'pia@example.com';
  const phone = await world.phone();
  await phone.signIn(email);
  await fetch(`${world.url}/testing/beta-user`, {
    method: 'POST',
    body: JSON.stringify({ email }),
  });
  await phone.openChat('Noa');
  for (const text of ['Old words', 'A slip']) {
    const before = (await phone.readMessages('Noa')).length;
    await phone.sendMessage(text);
    await phone.waitForMoreMessages('Noa', before);
  }
  await phone.page.waitForTimeout(3000);

  // Without the database, the old messages come from the server, and the new message is only in the
  // offline queue.
  const unblockDatabase = await reloadWithBlockedDatabase(phone);
  await phone.waitForText('Old words');
  await phone.sendMessage('Just written');
  await editMessage(phone, 'Old words', 'Better words');
  await editMessage(phone, 'Just written', 'Written better');
  await chooseFromMessageMenu(phone, 'A slip', 'Delete');
  await phone.page.getByText('A slip', { exact: true }).waitFor({ state: 'detached' });
  await phone.page.reload();
  await unblockDatabase();

  const checkMessages = async (reader: SimulatedPhoneInBrowser) => {
    await reader.waitForText('Better words');
    await reader.waitForText('Written better');
    const own = await reader.readMessages('Me');
    assert.match(own.join('\n'), /^[^]*Better words[^]*Written better[^]*$/);
    assert.equal(own.length, 2);
  };
  await checkMessages(phone);
  await phone.page.waitForTimeout(5000);
  await phone.page.reload();
  await checkMessages(phone);
  const other = await world.phone();
  await other.signIn(email);
  await other.openChat('Noa');
  await checkMessages(other);
});

const originalPhoto = readFileSync(path.join(__dirname, '../backend/seed/pictures/paper-moon.jpg'));
const PHOTO_LOCATION = 'GPS 48.2082 N 16.3738 E';
const exifData = Buffer.from(`Exif\0\0${PHOTO_LOCATION}`);
/**
 * A photo whose Exif data contain a location, like photos from a camera. The app must remove the
 * location.
 */
const photoWithLocation = Buffer.concat([
  originalPhoto.subarray(0, 2),
  Buffer.from([0xff, 0xe1, 0, exifData.length + 2]),
  exifData,
  originalPhoto.subarray(2),
]);

/**
 * The test reloads the page `wait` milliseconds after a response from the path `since`. Without a
 * path, `wait` begins when the photo appears, and gives the browser time to store the photo.
 */
const RELOAD_TIMINGS: [since: string | undefined, wait: number][] = [
  [undefined, 300],
  ['/v1/ai/image/check', 0],
  ['/v1/ai/image/understand/async', 0],
  ['/v1/ai/image/understand/details', 0],
  ['/v1/ai/image/understand/details', 30],
];

test('a photo is analyzed once, even after reloads, and uploaded without its location', async () => {
  const phone = await world.phone();
  const { page } = phone;
  const keys: string[] = [];
  /**
   * The photo analyses that the app has requested, by idempotency key. A repeated request has the
   * same key, so it does not count as another analysis.
   */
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
  await phone.waitForMoreMessages('Noa', 0);
  await page.waitForTimeout(3000);

  for (const [round, [awaitedResponsePath, delayMs]] of RELOAD_TIMINGS.entries()) {
    const answered = questions.length;
    await phone.press('More options');
    const chooser = page.waitForEvent('filechooser');
    await phone.press('Image');
    const awaitedResponse =
      awaitedResponsePath &&
      page.waitForResponse((response) => response.url().includes(awaitedResponsePath));
    await (
      await chooser
    ).setFiles({ name: `${round}.jpg`, mimeType: 'image/jpeg', buffer: photoWithLocation });
    const rows = page.getByRole('group', { name: 'Me', exact: true });
    await rows.nth(round).waitFor();
    if (awaitedResponse) await awaitedResponse;
    await page.waitForTimeout(delayMs);
    await page.reload();
    await rows.nth(round).waitFor();
    const retry = page.getByRole('button', { name: 'Not sent. Try again.' });
    // If the reload has interrupted the upload, press the retry button until the app requests a
    // reply.
    for (let tries = 0; questions.length === answered; tries += 1) {
      assert(tries < 300, `No reply arrived: ${awaitedResponsePath} ${delayMs}`);
      if (await retry.isVisible()) await retry.click().catch(() => undefined);
      await page.waitForTimeout(200);
    }
    assert.match(questions.at(-1)!, /a photo that I took/, `${awaitedResponsePath} ${delayMs}`);
    await page.getByLabel('Noa is typing').waitFor({ state: 'detached' });
    await page.waitForTimeout(1000);
    // After a reload, the app may repeat the request for the reply, but with the same idempotency
    // key, so that the user pays only once.
    const orders = questions.slice(answered).map((body) => JSON.parse(body).idempotencyKey);
    assert.equal(new Set(orders).size, 1, `${awaitedResponsePath} ${delayMs}`);
    assert.equal(jobs.size, round + 1, `${awaitedResponsePath} ${delayMs}`);
  }
  assert(keys.length >= RELOAD_TIMINGS.length);
  for (const key of keys) {
    const stored = await fetch(`${world.url}/storage/${key}`);
    assert(stored.ok);
    assert(!Buffer.from(await stored.arrayBuffer()).includes(PHOTO_LOCATION));
  }
});

test('a voice message is charged once, even after reloads', async () => {
  const phone = await world.phone();
  const { page } = phone;
  await phone.signIn('tess@example.com');
  await phone.openChat('Noa');
  const SPEECH = '/v1/ai/chat/tts/async';
  const voices = page.getByRole('button', { name: /^Voice \d/ });
  for (const [round, delayMs] of [0, 20, 300].entries()) {
    const speechOrder =
      round === 0
        ? page.waitForRequest((request) => request.url().includes(SPEECH))
        : page.waitForResponse((response) => response.url().includes(SPEECH));
    await phone.sendMessage('Send me a voice message');
    await speechOrder;
    await page.waitForTimeout(delayMs);
    await page.reload();
    await voices.nth(round).waitFor();
    await page.waitForTimeout(6000);
  }
  await page.goto(`${world.url}/more/bill`);
  await phone.waitForText('Private chat - Voice message');
  const bills = page.getByText('Private chat - Voice message', { exact: true });
  assert.equal(await bills.count(), 3);
});

import assert from 'node:assert/strict';
import { after, afterEach, before, beforeEach, test } from 'node:test';
import { RestartableBrowser } from './support/RestartableBrowser';
import { type SimulatedPhoneInBrowser, TestBackendAndBrowser } from './support/world';

let world: TestBackendAndBrowser;
let browser: RestartableBrowser;
before(async () => {
  world = await TestBackendAndBrowser.open();
});
beforeEach(() => {
  browser = new RestartableBrowser(world);
});
afterEach(() => browser.remove());
after(() => world.close());

/** Waits for the request that uploads the text. */
const waitForUpload = ({ page }: SimulatedPhoneInBrowser, text: string) =>
  page.waitForRequest(
    (request) => /batch-import/.test(request.url()) && !!request.postData()?.includes(text),
  );

async function checkMessagesAppearOnce(
  phone: SimulatedPhoneInBrowser,
  role: string,
  texts: string[],
): Promise<void> {
  await phone.openChat(role);
  // Wait for the texts in the chat itself. The list of chats shows them earlier, so a match in the
  // list would end the wait too soon.
  const own = phone.page.getByRole('group', { name: 'Me', exact: true });
  for (const text of texts) await own.filter({ hasText: text }).first().waitFor();
  const said = await phone.readMessages('Me');
  const found = texts.filter((text, i) => said[i]?.includes(text));
  assert.deepEqual([found, said.length], [texts, texts.length]);
}

test('crashes after a token refresh and while sending neither lose nor duplicate messages', async () => {
  await (await browser.start()).signIn('anna@example.com');
  await browser.quit();

  const { page } = await browser.start();
  const tokenRefresh = page.waitForResponse(/app_auth_tokens\.refresh/);
  await page.goto(world.url);
  await tokenRefresh;
  // Wait until the app has used its new tokens, so that the crash happens after the refresh.
  await page.waitForResponse(/\/v1\//);
  await browser.crash();

  const texts = ['On its way', 'Just written'];
  let earlierMessageCount = 0;
  for (const text of texts) {
    const phone = await browser.start();
    await phone.page.goto(world.url);
    await phone.openChat('Noa');
    await phone.waitForMoreMessages('Noa', 0);
    earlierMessageCount = (await phone.readMessages('Noa')).length;
    const upload = waitForUpload(phone, text);
    upload.catch(() => undefined);
    await phone.sendMessage(text);
    await phone.waitForText(text);
    await (text === 'On its way' ? upload : phone.page.waitForTimeout(500));
    await browser.crash();
  }

  const phone = await browser.start();
  await phone.page.goto(world.url);
  await checkMessagesAppearOnce(phone, 'Noa', texts);
  // Wait for the role's reply after the restart. By then, all messages have been uploaded, so
  // another device can load them.
  await phone.waitForMoreMessages('Noa', earlierMessageCount);
  const other = await world.phone();
  await other.signIn('anna@example.com');
  await checkMessagesAppearOnce(other, 'Noa', texts);
});

test('messages that were not uploaded, and the session, survive crashes', async () => {
  let phone = await browser.start();
  await phone.signIn('ben@example.com');
  await phone.openChat('Elias');
  await phone.waitForMoreMessages('Elias', 0);
  await world.addFault({ path: '/v1/chat/sync/messages/batch-import', status: 503, times: 0 });
  const upload = waitForUpload(phone, 'Written in a hurry');
  await phone.sendMessage('Written in a hurry');
  await upload;
  await browser.crashBeforeStorageIsSaved();

  for (let crash = 0; crash < 2; crash += 1) {
    phone = await browser.start();
    await phone.page.goto(world.url);
    await phone.openChat('Elias');
    await phone.waitForText('Written in a hurry');
    if (crash === 0) await browser.crashBeforeStorageIsSaved();
  }
});

test('a sign-in and a sign-out both survive an immediate crash', async () => {
  let phone = await browser.start();
  await phone.signIn('carla@example.com');
  await browser.crash();

  phone = await browser.start();
  await phone.page.goto(world.url);
  await phone.waitForText('Noa');
  // Quit normally, so that the browser writes the tokens to the disk. The next steps check that a
  // crash after the sign-out does not restore these tokens.
  await browser.quit();

  phone = await browser.start();
  await phone.page.goto(world.url);
  await phone.signOut();
  await browser.crash();

  phone = await browser.start();
  await phone.page.goto(world.url);
  await phone.page.getByLabel('E-mail').waitFor();
  await phone.page.waitForTimeout(1000);
  assert(await phone.page.getByLabel('E-mail').isVisible());
});

test('a crash that restores older tokens does not sign the user out', async () => {
  const phone = await world.phone();
  const { page } = phone;
  await phone.signIn('elsa@example.com');
  const reloadWithNewTokens = async () => {
    const tokenRefresh = page.waitForResponse(/app_auth_tokens\.refresh/);
    await page.goto(world.url);
    return (await tokenRefresh).status();
  };
  await reloadWithNewTokens();
  await phone.waitForText('Noa');
  const olderStorage = await page.evaluate(() => JSON.stringify(localStorage));
  for (let i = 0; i < 3; i += 1) {
    await reloadWithNewTokens();
    await phone.waitForText('Noa');
  }
  // Open a page without the app, because the app would overwrite the storage.
  await page.goto(`${world.url}/testing/nothing`);
  await page.evaluate((stored) => {
    localStorage.clear();
    Object.assign(localStorage, JSON.parse(stored));
  }, olderStorage);
  assert.equal(await reloadWithNewTokens(), 200);
  await phone.waitForText('Noa');
});

test('a message that waits for the database survives a reload while its backup is written', async () => {
  const phone = await world.phone();
  const { page } = phone;
  await phone.signIn('dina@example.com');
  await phone.openChat('Noa');
  await phone.waitForMoreMessages('Noa', 0);

  await page.route('**/*.wasm', () => undefined);
  await page.addInitScript(() => {
    const { put } = IDBObjectStore.prototype;
    IDBObjectStore.prototype.put = function (value, key) {
      const request = put.call(this, value, key);
      if (key === 'offline_queue') this.transaction.abort();
      return request;
    };
  });
  await page.reload();
  await phone.sendMessage('Between two reloads');
  await phone.waitForText('Between two reloads');

  await page.unroute('**/*.wasm');
  await page.goto(world.url);
  await checkMessagesAppearOnce(phone, 'Noa', ['Between two reloads']);
});

test('a chat stays open at any window height in a browser with scroll bars', async () => {
  const phone = await browser.start();
  await phone.signIn('anna@example.com');
  await phone.openChat('Noa');
  await phone.waitForMoreMessages('Noa', 0);
  // At some heights, the messages fit into the window only as long as there is no scroll bar.
  for (let height = 860; height > 260; height -= 6) {
    await phone.page.setViewportSize({ width: 390, height });
  }
  assert.notEqual((await phone.readMessages('Noa')).length, 0);
});

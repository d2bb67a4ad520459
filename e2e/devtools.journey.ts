/*
 * Checks the developer tools: who may open them, the request log, the storage viewer, the database
 * reset and the registration preview. Most tests start by turning a fresh account into a beta user
 * and then work on the tools page. The tests share one backend, so faults are cleared after each
 * test to keep them from reaching the next one.
 */
import assert from 'node:assert/strict';
import { after, afterEach, before, test } from 'node:test';
import { type SimulatedPhoneInBrowser, TestBackendAndBrowser } from './support/world';

let world: TestBackendAndBrowser;
before(async () => {
  world = await TestBackendAndBrowser.open();
});
afterEach(() => world.clearFaults());
after(() => world.close());

/** Signs in as a beta user and opens the developer tools. */
async function openDeveloperTools(address: string): Promise<SimulatedPhoneInBrowser> {
  const phone = await world.phone();
  await phone.signIn(address);
  const body = JSON.stringify({ email: address });
  // The account must exist before it can be marked as beta. The reload afterwards makes the app
  // load the user again, now with the "TEST" button.
  await fetch(`${world.url}/testing/beta-user`, { method: 'POST', body });
  await phone.page.reload();
  await phone.openMeTab();
  await phone.press('TEST');
  await phone.waitForText('API / Logger');
  return phone;
}

test('only beta users can open the developer tools, also after a reload', async () => {
  const phone = await world.phone();
  await phone.signIn('anna@example.com');
  await phone.page.goto(`${world.url}/test`);
  await phone.page.waitForURL(({ pathname }) => pathname === '/');
  await phone.openMeTab();
  // Waiting for the profile button ensures that the tab has rendered, since "TEST" would also be
  // missing from an empty page.
  await phone.page.getByRole('button', { name: 'Robin' }).waitFor();
  assert.equal(await phone.page.getByRole('button', { name: 'TEST' }).count(), 0);

  const beta = await openDeveloperTools('ben@example.com');
  await beta.page.reload();
  await beta.waitForText('API / Logger');
});

test('the log shows requests without tokens, and its button keeps its position', async () => {
  const phone = await openDeveloperTools('cleo@example.com');
  const { page } = phone;
  await phone.press('開啟 Logger');
  await phone.press('確定');
  const logs = page.getByRole('button', { name: 'Logs' });
  await logs.hover();
  await page.mouse.down();
  // The button is held down before it is moved, so that the gesture counts as a drag and not as a
  // click.
  await page.waitForTimeout(800);
  const { x, y } = (await logs.boundingBox())!;
  await page.mouse.move(x + 10, y + 10);
  await page.mouse.move(-50, 200, { steps: 3 });
  await page.mouse.up();

  await world.addFault({ path: '/v1/*', status: 500, times: 0, body: { message: 'Down' } });
  await page.reload();
  await logs.waitFor();
  const place = await logs.boundingBox();
  // The pointer was released at x = -50 and y = 200. The button must therefore sit at the left
  // edge, x = 0, at about that height, and still be there after the reload.
  assert(place && place.x === 0 && place.y > 100 && place.y < 250, JSON.stringify(place));
  await logs.click();
  await phone.waitForText(/status code 500/);
  const token = await page.evaluate(() => localStorage.getItem('accessToken'));
  // Requires a token to exist first, because the search for it in the page would otherwise say
  // nothing.
  assert(token && !(await page.locator('body').innerText()).includes(token));
});

test('values edited in the storage viewer are not overwritten by the app', async () => {
  const phone = await openDeveloperTools('dora@example.com');
  const { page } = phone;
  await page.evaluate(() => localStorage.setItem('config', '{"translateLanguage":"en"}'));
  await page.reload();
  await page.getByRole('button', { name: /^儲存資料/ }).click();
  await page.getByRole('button', { name: /^config/ }).click();
  await phone.press('編輯');
  await page.getByRole('textbox', { name: 'config' }).fill('{"translateLanguage":"ko"}');
  await phone.press('儲存');
  await phone.waitForText('{"translateLanguage":"ko"}');

  await phone.press('Back');
  await phone.openMeTab();
  // Changing another preference makes the app write its configuration again. If it still held the
  // old values in memory, "en" would replace the edited "ko", and Korean would not be shown after
  // the reload.
  await page.getByRole('button', { name: /^Chat preferences/ }).click();
  await phone.press('Translate');
  await page.getByRole('switch', { name: 'Translate automatically' }).click();
  await page.reload();
  await page.getByRole('button', { name: /한국어/ }).waitFor();
});

test('chats and unsent messages survive a reset of the database', async () => {
  const phone = await openDeveloperTools('emil@example.com');
  const { page } = phone;
  await phone.press('Back');
  await page.getByRole('tab', { name: 'Messages' }).click();
  await phone.openChat('Noa');
  await phone.waitForMoreMessages('Noa', 0);
  // Keeps only the first line of the greeting, which is enough to recognize it after the reset.
  const [greeting = ''] = (await phone.readMessages('Noa'))[0]!.split('\n');
  // Failing uploads leave the message on the device alone, so the reset is the only thing that
  // could lose it.
  await world.addFault({ path: '/v1/chat/sync/messages/batch-import', status: 503, times: 0 });
  await phone.sendMessage('Never sent');
  await phone.waitForText('Never sent');

  await page.goto(`${world.url}/test`);
  await page.getByRole('button', { name: /^本機資料庫除錯 已初始化/ }).click();
  await phone.press('重置資料庫');
  // The wait for the page load starts before the button is pressed, because the reload could
  // otherwise be over before anyone listens for it.
  await Promise.all([page.waitForEvent('load'), phone.press('確定重置')]);
  await world.clearFaults();
  await page.goto(world.url);
  await phone.openChat('Noa');
  await phone.waitForText(greeting);
  await phone.waitForText('Never sent');
});

test('previewing the registration does not force the user to complete it', async () => {
  const phone = await openDeveloperTools('fred@example.com');
  await phone.press('新手引導');
  await phone.page.waitForURL(/register\/source/);
  await phone.page.getByLabel('3/3').waitFor();
  // Leaves the preview halfway. The Me tab can be opened only if the app does not send the user
  // back to the registration.
  await phone.page.goto(world.url);
  await phone.openMeTab();
});

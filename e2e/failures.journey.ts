import assert from 'node:assert/strict';
import { after, afterEach, before, test } from 'node:test';
import { TestBackendAndBrowser } from './support/world';

let world: TestBackendAndBrowser;
before(async () => {
  world = await TestBackendAndBrowser.open();
});
afterEach(() => world.clearFaults());
after(() => world.close());

const COMPLETIONS_PATH = '/v1/ai/chat/completions/*';

test('invalid addresses and codes can be corrected', async () => {
  const phone = await world.phone();
  await phone.page.goto(world.url);
  const address = phone.page.getByLabel('E-mail');
  await address.fill('no address');
  // The hint disappears after a short time, so start looking for it before the press.
  await Promise.all([
    phone.waitForText('Please enter a valid e-mail address'),
    phone.press('Get a code'),
  ]);
  assert.equal(await address.inputValue(), 'no address');

  await phone.requestSignInCode('anna@example.com');
  const code = phone.page.getByLabel('Code', { exact: true });
  const right = world.getSignInCode('anna@example.com');
  await code.fill(right.replace(/./g, (digit) => String((Number(digit) + 1) % 10)));
  await phone.waitForText(/code is not right/);
  await code.fill(right);
  await phone.page.getByLabel('Nickname', { exact: true }).waitFor();
});

test('a failed reply shows an error, keeps the message, and can be retried', async () => {
  const phone = await world.phone();
  await phone.signIn('ben@example.com');
  await phone.openChat('Mika');
  await phone.waitForMoreMessages('Mika', 0);
  const before = (await phone.readMessages('Mika')).length;

  await world.addFault({
    path: COMPLETIONS_PATH,
    status: 503,
    body: { message: 'Down' },
    times: 0,
  });
  await phone.sendMessage('Are you there?');
  const retry = phone.page.getByRole('button', { name: 'Try again' });
  await retry.waitFor();
  await phone.waitForText('Are you there?');

  await world.clearFaults();
  await retry.click();
  await phone.waitForMoreMessages('Mika', before);
});

/** Whether the app has stored the id of the job that generates the reply. Runs in the page. */
const isJobStored = (jobId: string): Promise<boolean> =>
  new Promise((resolve) => {
    const opening = indexedDB.open('ombrin');
    opening.onsuccess = () => {
      const texts = opening.result.transaction('texts').objectStore('texts');
      const reading: IDBRequest<string | undefined> = texts.get('due_replies');
      reading.onsuccess = () => resolve(!!reading.result?.includes(jobId));
    };
  });

test('a reply that was pending when the page closed arrives after the reload', async () => {
  const phone = await world.phone();
  await phone.signIn('finn@example.com');
  await phone.openChat('Mika');
  await phone.waitForMoreMessages('Mika', 0);
  const before = (await phone.readMessages('Mika')).length;

  let asked = 0;
  const isQuestion = (url: string) => url.endsWith('/completions/async');
  phone.page.on('request', (request) => {
    if (isQuestion(request.url())) asked += 1;
  });
  const submitted = phone.page.waitForResponse((response) => isQuestion(response.url()));
  await phone.sendMessage('Do not forget me');
  const { id } = (await (await submitted).json()) as { id: string };
  await phone.page.waitForFunction(isJobStored, id);
  await phone.page.reload();
  await phone.waitForMoreMessages('Mika', before);
  assert.equal(asked, 1);
});

test('the page loads even if the first requests for its script and styles fail', async () => {
  const phone = await world.phone();
  const failedUrls = new Set<string>();
  await phone.page.route(/\/(entry|web)-\w+\.(js|css)$/, (route, request) => {
    if (failedUrls.has(request.url())) return route.fallback();
    failedUrls.add(request.url());
    return route.abort();
  });
  await phone.page.goto(world.url);
  await phone.page.getByLabel('E-mail').waitFor();
  // Wait until at least one style sheet has loaded. `document.styleSheets` does not contain style
  // sheets that failed to load.
  await phone.page.waitForFunction(() => Array.from(document.styleSheets).some(({ href }) => href));
  assert.equal(failedUrls.size, 2);
});

test('an expired session leads to the sign-in', async () => {
  const phone = await world.phone();
  await phone.signIn('cleo@example.com');
  await world.addFault({ path: '/app_auth_tokens.refresh', status: 401, times: 0 });
  await phone.page.reload();
  await phone.page.getByLabel('E-mail').waitFor();
});

test('signing out during a reply leaves no data to the next user', async () => {
  const phone = await world.phone();
  await phone.signIn('dora@example.com');
  await phone.openChat('Theo');
  await phone.sendMessage('A secret of Dora');
  await phone.page.getByLabel('Theo is typing').waitFor();
  const field = await phone.composer.elementHandle();
  await phone.page.goBack();
  // Wait until the old chat has unmounted, so that the test does not find the old message field in
  // the next chat.
  await phone.page.waitForFunction((it) => !it?.isConnected, field);
  await phone.signOut();

  await phone.signIn('emil@example.com');
  // Wait long enough for the reply to the previous user to arrive.
  await phone.page.waitForTimeout(8000);
  assert.equal(await phone.page.getByText('A secret of Dora').count(), 0);
  await phone.openChat('Theo');
  assert.equal(await phone.page.getByText('A secret of Dora').count(), 0);
  const stored = await phone.page.evaluate(() => JSON.stringify({ ...localStorage }));
  assert.doesNotMatch(stored, /Dora|dora@/);
});

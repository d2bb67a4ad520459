import assert from 'node:assert/strict';
import { after, afterEach, before, test } from 'node:test';
import { type SimulatedPhoneInBrowser, TestBackendAndBrowser } from './support/world';

let world: TestBackendAndBrowser;
before(async () => {
  world = await TestBackendAndBrowser.open();
});
afterEach(() => world.clearFaults());
after(() => world.close());

const CHECKOUT_PATH = '/v1/gift/checkout/';
const REPLY_REQUEST_PATH = '/v1/ai/chat/completions/async';

const findGiftMessages = ({ page }: SimulatedPhoneInBrowser) =>
  page.getByRole('button', { name: 'A gift for them' });

/**
 * Opens the list of bills, and counts the bills with this title or amount. Each bill is one change
 * of the balance.
 */
async function countBalanceChanges(
  { page }: SimulatedPhoneInBrowser,
  text: string,
): Promise<number> {
  await page.goto(`${world.url}/more/bill`);
  await page
    .getByText(/^[+-][\d,]+$/)
    .first()
    .waitFor();
  return page.getByText(text, { exact: true }).count();
}

/**
 * Buys a gift. The server completes the order immediately, but the response is held back until
 * `end` is called.
 */
async function buyGiftWithDelayedResponse(
  phone: SimulatedPhoneInBrowser,
): Promise<{ end: () => void }> {
  let end = () => {};
  const isEnded = new Promise<void>((resolve) => (end = resolve));
  await phone.context.route(`**${CHECKOUT_PATH}`, async (route) => {
    const response = await route.fetch();
    await isEnded;
    // Ignore errors, because the page that sent the request may have been closed.
    await route.fulfill({ response }).catch(() => undefined);
  });
  await phone.openChat('Mika');
  await phone.press('More options');
  await phone.press('Gift Shop');
  await phone.press('Add to Cart Beam of Love');
  await phone.press('Cart 1');
  await phone.press('Check out');
  const isAsked = phone.page.waitForRequest((request) => request.url().includes(CHECKOUT_PATH));
  await phone.press('Confirm');
  await isAsked;
  return { end };
}

test("a gift that was paid for during the sign-out is sent at the buyer's next sign-in", async () => {
  const phone = await world.phone();
  await phone.signIn('ida@example.com');
  const { end } = await buyGiftWithDelayedResponse(phone);
  for (const _ of ['cart', 'shop', 'chat']) await phone.press('Back');
  await phone.signOut();
  end();

  await phone.signIn('kim@example.com');
  await phone.openChat('Mika');
  await phone.page.waitForTimeout(5000);
  assert.equal(await findGiftMessages(phone).count(), 0);
  await phone.press('Back');
  await phone.signOut();

  await phone.signIn('ida@example.com');
  await phone.waitForText(/Gift sent!/);
  await phone.openChat('Mika');
  await findGiftMessages(phone).waitFor();
  assert.equal(await findGiftMessages(phone).count(), 1);
  assert.equal(await countBalanceChanges(phone, '-10'), 1);
});

test('a gift is delivered in another tab that has taken over the chats', async () => {
  const phone = await world.phone();
  await phone.signIn('lars@example.com');
  const { end } = await buyGiftWithDelayedResponse(phone);
  const tab = await phone.context.newPage();
  await tab.goto(world.url);
  await tab.getByRole('button', { name: 'Continue here' }).click();
  await phone.page.getByRole('button', { name: 'Continue here' }).waitFor();
  end();
  await tab.getByText(/Gift sent!/).waitFor();
  await tab.getByRole('button', { name: /Mika/ }).first().click();
  const gifts = tab.getByRole('button', { name: 'A gift for them' });
  await gifts.waitFor();
  assert.equal(await gifts.count(), 1);
});

test('a reply is charged once, even if the responses to its order are lost', async () => {
  const phone = await world.phone();
  await phone.signIn('mona@example.com');
  await phone.openChat('Mika');
  await phone.waitForMoreMessages('Mika', 0);
  const before = (await phone.readMessages('Mika')).length;

  await world.addFault({ path: REPLY_REQUEST_PATH, loseAnswer: true, times: 0 });
  await phone.sendMessage('Are you there?');
  const retry = phone.page.getByRole('button', { name: 'Try again' });
  await retry.waitFor();
  await retry.click();
  await retry.waitFor({ state: 'detached' });
  await retry.waitFor();
  await world.clearFaults();
  await retry.click();
  await phone.waitForMoreMessages('Mika', before);

  // Lose only one response. The app must then retry without showing an error.
  await phone.page.getByLabel('Mika is typing').waitFor({ state: 'detached' });
  const next = (await phone.readMessages('Mika')).length;
  await world.addFault({ path: REPLY_REQUEST_PATH, loseAnswer: true });
  await phone.sendMessage('And now?');
  await phone.waitForMoreMessages('Mika', next);
  assert.equal(await countBalanceChanges(phone, 'Private chat - Send message'), 2);
});

test('a reply is charged once, even if its order gets an empty response and the user regenerates it', async () => {
  const phone = await world.phone();
  const { page } = phone;
  await phone.signIn('pam@example.com');
  await phone.openChat('Noa');
  await phone.waitForMoreMessages('Noa', 1);
  const before = (await phone.readMessages('Noa')).length;

  let orders = 0;
  await phone.context.route(`**${REPLY_REQUEST_PATH}`, async (route) => {
    const response = await route.fetch();
    orders += 1;
    await route.fulfill(orders === 1 ? { status: 200, body: '' } : { response });
  });
  const details = '/v1/ai/chat/completions/details';
  await world.addFault({ path: details, status: 200, body: { status: 'pending' }, times: 0 });
  const isAsked = page.waitForRequest((request) => request.url().includes(details));
  await phone.sendMessage('What do you think?');
  await isAsked;
  await page.getByText('What do you think?').last().click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Regenerate' }).click();
  await page.waitForTimeout(1000);
  await world.clearFaults();
  await phone.waitForMoreMessages('Noa', before);
  assert.equal(orders, 2);
  assert.equal(await countBalanceChanges(phone, 'Private chat - Send message'), 1);
});

test('an invite code is rewarded once, even if the response is lost', async () => {
  const friend = await world.phone();
  await friend.signIn('nora@example.com');
  await friend.page.goto(`${world.url}/more/invite`);
  const code = await friend.page
    .getByText(/^[A-Z2-9]{6}$/)
    .first()
    .innerText();

  const phone = await world.phone();
  await phone.signIn('otto@example.com');
  const enter = async () => {
    await phone.page.goto(`${world.url}/more/invite`);
    await phone.press('Enter code');
    await phone.page.getByRole('textbox').fill(code);
    await phone.page
      .getByRole('button', { name: /^Claim/ })
      .last()
      .click();
  };
  await world.addFault({ path: '/v1/campaign/invitation/bind', loseAnswer: true });
  await enter();
  await phone.waitForText('You got 100 Pirra!');

  // Delete this device's record of the used code, as if the user had a new device. The server must
  // still refuse the code.
  await phone.page.evaluate(() => localStorage.removeItem('user_invited_code_claimed'));
  await world.addFault({ path: '/v1/campaign/invitation/bind', loseAnswer: true });
  await enter();
  await phone.waitForText('You have already used an invite code.');
});

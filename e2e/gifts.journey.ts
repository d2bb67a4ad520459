import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import { type SimulatedPhoneInBrowser, TestBackendAndBrowser } from './support/world';

let world: TestBackendAndBrowser;
before(async () => {
  world = await TestBackendAndBrowser.open();
});
after(() => world.close());

const CHECKOUT_PATH = '/v1/gift/checkout/';

const toNumber = (amount: string): number => Number(amount.replace(/,/g, ''));

const findGiftMessages = ({ page }: SimulatedPhoneInBrowser) =>
  page.getByRole('button', { name: 'A gift for them' });

async function checkOut(phone: SimulatedPhoneInBrowser): Promise<void> {
  await phone.press('Check out');
  await phone.press('Confirm');
}

test('gifts are charged once, get a reply and can be opened, and the bills match the balance', async () => {
  const phone = await world.phone();
  const { page } = phone;
  await phone.signIn('gina@example.com');
  await phone.openChat('Mika');
  await phone.press('More options');
  await phone.press('Gift Shop');

  await phone.press('Add to Cart Beam of Love');
  await phone.press('Add to Cart Beam of Love');
  await phone.press('Add to Cart Bouquet of Wishes');
  await phone.press('Cart 3');
  await phone.press('Delete Bouquet of Wishes');
  const words = page.getByLabel('Gift message');
  await words.fill('Catch them!');

  // At first, the server rejects the orders. Later, it accepts them, but the responses are lost.
  await world.addFault({ path: CHECKOUT_PATH, status: 503, delay: 600, times: 2 });
  await checkOut(phone);
  await phone.waitForText(/Check your balance/);
  assert.equal(await words.inputValue(), 'Catch them!');
  await world.addFault({ path: CHECKOUT_PATH, loseAnswer: true, times: 2 });
  await checkOut(phone);
  await phone.waitForText(/Gift sent!/);

  const replyCount = (await phone.readMessages('Mika')).length;
  await phone.press('Back');
  await phone.waitForMoreMessages('Mika', replyCount);
  const gifts = findGiftMessages(phone);
  assert.equal(await gifts.count(), 2);
  await gifts.last().click();
  await phone.waitForText('Catch them!');
  await phone.press("Hear their heart's voice");
  await phone.waitForText("Their heart's voice:");

  await page.goto(`${world.url}/more/bill`);
  await phone.waitForText(/gift/i);
  const bills = (await page.getByText(/^[+-][\d,]+$/).allInnerTexts()).map(toNumber);
  assert.deepEqual(
    bills.filter((amount) => amount === -20),
    [-20],
  );
  await page.goto(`${world.url}/more/assets`);
  const balance = page.getByText(/^[\d,]+$/).first();
  await balance.filter({ hasNotText: /^0$/ }).waitFor();
  assert.equal(
    toNumber(await balance.innerText()),
    bills.reduce((sum, amount) => sum + amount, 0),
  );
});

test('a gift is delivered once, even if the page is reloaded during the payment', async () => {
  const phone = await world.phone();
  await phone.signIn('hugo@example.com');
  await phone.openChat('Mika');
  await phone.press('More options');
  await phone.press('Gift Shop');
  await phone.press('Add to Cart Beam of Love');
  await phone.press('Cart 1');
  await world.addFault({ path: CHECKOUT_PATH, loseAnswer: true });
  const failedRequest = phone.page.waitForEvent('requestfailed', (request) =>
    request.url().includes(CHECKOUT_PATH),
  );
  await checkOut(phone);
  await failedRequest;
  await phone.page.goto(world.url);
  await phone.waitForText(/Gift sent!/);
  await phone.openChat('Mika');
  await findGiftMessages(phone).waitFor();
  // Wait until the role has replied to the gift. The order is then complete, and the reload must
  // not send the gift again.
  await phone.waitForMoreMessages('Mika', 1);
  await phone.page.reload();
  await findGiftMessages(phone).waitFor();

  const other = await world.phone();
  await other.signIn('hugo@example.com');
  await other.openChat('Mika');
  await findGiftMessages(other).waitFor();
  await other.page.goto(`${world.url}/more/bill`);
  await other.waitForText('-10');
  assert.equal(await other.page.getByText('-10', { exact: true }).count(), 1);
});

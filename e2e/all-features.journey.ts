import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import { type SimulatedPhoneInBrowser, TestBackendAndBrowser } from './support/world';

let world: TestBackendAndBrowser;
before(async () => {
  world = await TestBackendAndBrowser.open();
});
after(() => world.close());

const USER_EMAIL = 'vera@example.com';
const MESSAGE_TEXT = 'I bought a blue kettle';

/** Finds Juno's own chat in the list of chats. The row of the group with Juno does not match. */
const findChatWithNewRole = ({ page }: SimulatedPhoneInBrowser) =>
  page.getByTestId('chat-row').filter({ has: page.getByText('Juno', { exact: true }) });

async function goBackToTabs({ page }: SimulatedPhoneInBrowser): Promise<void> {
  const tabs = page.getByRole('tab').first();
  while (!(await tabs.isVisible())) {
    await page.getByRole('button', { name: 'Back' }).last().click();
    await page.waitForTimeout(700);
  }
}

async function createRole(phone: SimulatedPhoneInBrowser): Promise<void> {
  const fields = { Nickname: 'Juno', Creator: 'Vera', Greeting: 'Ahoy!' };
  await phone.press('Add a contact');
  await phone.page.getByRole('menuitem', { name: 'Create a character' }).click();
  await phone.press('Personal');
  await phone.page.getByRole('radio', { name: 'Female' }).click();
  for (const [name, text] of Object.entries({ ...fields, 'Character Settings': 'A sailor' })) {
    await phone.page.getByRole('textbox', { name, exact: true }).fill(text);
  }
  await phone.press('Save');
  await phone.composer.waitFor();
  await phone.waitForMoreMessages('Juno', 0);
}

async function sendAndFavoriteMessage(phone: SimulatedPhoneInBrowser): Promise<void> {
  const heard = (await phone.readMessages('Juno')).length;
  await phone.sendMessage(MESSAGE_TEXT);
  await phone.waitForMoreMessages('Juno', heard);
  await phone.page.getByLabel('Juno is typing').waitFor({ state: 'detached' });
  await phone.page.getByText(MESSAGE_TEXT, { exact: true }).last().click({ button: 'right' });
  const isKept = phone.page.waitForResponse((response) => /favorites/.test(response.url()));
  await phone.page.getByRole('menuitem', { name: 'Favorites' }).click();
  await isKept;
}

async function giveGift(phone: SimulatedPhoneInBrowser): Promise<void> {
  await phone.press('More options');
  await phone.press('Gift Shop');
  await phone.press('Add to Cart Beam of Love');
  await phone.press('Cart 1');
  await phone.press('Check out');
  await phone.press('Confirm');
  await phone.waitForText(/Gift sent!/);
  await goBackToTabs(phone);
}

async function createGroup(phone: SimulatedPhoneInBrowser): Promise<void> {
  await phone.press('Add a contact');
  await phone.page.getByRole('menuitem', { name: 'Create a group chat' }).click();
  for (const name of ['Juno', 'Noa']) await phone.page.getByRole('checkbox', { name }).click();
  await phone.press('OK (2/5)');
  await phone.waitForText(/You invited/);
  await phone.sendMessage('Juno, meet Noa');
  await phone.waitForMoreMessages('Noa', 0);
  await phone.page.getByLabel(/ is typing$/).waitFor({ state: 'detached' });
  await goBackToTabs(phone);
}

async function postMoment(phone: SimulatedPhoneInBrowser): Promise<void> {
  await phone.page.getByRole('tab', { name: /Moments/ }).click();
  await phone.press('Post');
  await phone.page.getByRole('textbox').fill('First snow');
  await phone.press('Post');
  await phone.waitForText('Moment posted!');
}

async function visitCommunity(phone: SimulatedPhoneInBrowser): Promise<void> {
  await phone.page.getByRole('tab', { name: /Messages/ }).click();
  await findChatWithNewRole(phone).click();
  await phone.press('More options');
  await phone.press('Community');
  // Wait until the dialog has faded in. Before that, it has no accessible role and ignores the
  // Escape key.
  await phone.page.getByRole('dialog', { name: /^Welcome to the community/ }).waitFor();
  await phone.page.keyboard.press('Escape');
  await phone.page
    .getByRole('button', { name: /^Like \d/ })
    .first()
    .waitFor();
  await goBackToTabs(phone);
}

async function switchToChinese(phone: SimulatedPhoneInBrowser): Promise<void> {
  await phone.openMeTab();
  await phone.press('More');
  await phone.press('Language');
  await phone.page.getByRole('radio', { name: '繁體中文' }).click();
  await phone.press('OK');
  // Wait until the app has loaded the new language and closed the language settings.
  await phone.page.getByRole('radio', { name: '繁體中文' }).waitFor({ state: 'detached' });
  await phone.page.goto(world.url);
}

test("all of a user's data appear on a second phone, also in another language", async () => {
  const phone = await world.phone();
  await phone.signIn(USER_EMAIL);
  await createRole(phone);
  await sendAndFavoriteMessage(phone);
  await giveGift(phone);
  await createGroup(phone);
  await postMoment(phone);
  await visitCommunity(phone);
  await phone.signOut();

  const other = await world.phone();
  await other.signIn(USER_EMAIL);
  await switchToChinese(other);
  const { page } = other;
  await page.getByRole('tab', { name: '訊息' }).waitFor();
  assert.equal(await findChatWithNewRole(other).count(), 1);
  assert.equal(await page.getByRole('button', { name: /Juno、Noa/ }).count(), 1);

  await findChatWithNewRole(other).click();
  const said = [
    page.getByText('Ahoy!', { exact: true }),
    page.getByText(MESSAGE_TEXT, { exact: true }),
    page.getByRole('button', { name: '送給TA的禮物' }),
  ];
  await said[1]!.waitFor();
  // `boundingBox` fails if there is more than one match, so this also checks for duplicates.
  const places = await Promise.all(said.map(async (it) => (await it.boundingBox())?.y ?? NaN));
  assert.deepEqual(
    places,
    [...places].sort((one, next) => one - next),
  );

  await page.goto(`${world.url}/moments`);
  await page.getByText('First snow').waitFor();
  await page.goto(`${world.url}/more/favorites`);
  await page.getByText(MESSAGE_TEXT).waitFor();
});

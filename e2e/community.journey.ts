/*
 * Runs the community feature in a simulated phone against a test backend that the tests of the
 * file share. Each test signs in with an address of its own, goes from Noa's chat into the
 * community and then checks feed, post page, settings or bill through what the page shows. Buttons
 * and messages are found by accessible name or text, and these locators are evaluated anew on each
 * use, so they keep working after a reload. Faults registered on the backend produce the failures
 * that some tests need.
 */
import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import { type SimulatedPhoneInBrowser, TestBackendAndBrowser } from './support/world';

const COMMUNITY_PATH_PATTERN = '/v1/ai-community/*';

let world: TestBackendAndBrowser;
before(async () => {
  world = await TestBackendAndBrowser.open();
});
after(() => world.close());

/**
 * The digit in the pattern is the number of likes, so the name matches whatever the count is. The
 * tests also use these buttons as the sign that posts have been rendered, and their number as the
 * number of posts.
 */
const findLikeButtons = ({ page }: SimulatedPhoneInBrowser) =>
  page.getByRole('button', { name: /^Like \d/ });
const findCommentButtons = ({ page }: SimulatedPhoneInBrowser) =>
  page.getByRole('button', { name: /^Comments \d/ });
const findAiNoticeModal = ({ page }: SimulatedPhoneInBrowser) =>
  page.getByRole('dialog', { name: 'About AI in the community' });
const findProgressMessage = ({ page }: SimulatedPhoneInBrowser) =>
  page.getByText(/^Updating the community/);

/** Returns the beginning of the page, which includes the text of the first post. */
const readFirstPostText = async (phone: SimulatedPhoneInBrowser) =>
  (await phone.page.locator('[role=main]').last().innerText()).split('\n').slice(0, 4).join();

/**
 * Opens Noa's community for the first time. Returns with the welcome dialog open, while the first
 * posts are still being generated.
 */
async function openCommunityForFirstTime(address: string): Promise<SimulatedPhoneInBrowser> {
  const phone = await world.phone();
  await phone.signIn(address);
  await phone.openChat('Noa');
  await phone.press('More options');
  await phone.press('Community');
  // Wait until the dialog has faded in. Before that, it has no accessible role and ignores the
  // Escape key.
  await phone.page.getByRole('dialog', { name: /^Welcome to the community/ }).waitFor();
  return phone;
}

/**
 * Escape closes the welcome dialog. The first like button appears only when the generated posts
 * have arrived, so callers can read the feed straight away.
 */
async function openCommunity(address: string): Promise<SimulatedPhoneInBrowser> {
  const phone = await openCommunityForFirstTime(address);
  await phone.page.keyboard.press('Escape');
  await findLikeButtons(phone).first().waitFor();
  return phone;
}

async function confirmAiNotice(phone: SimulatedPhoneInBrowser): Promise<void> {
  await phone.page.getByRole('checkbox').click();
  await phone.press('Confirm');
}

test("the first posts are free, likes persist, and new posts need the user's consent", async () => {
  const phone = await openCommunity('anna@example.com');
  const { page } = phone;
  await findLikeButtons(phone).first().click();
  const liked = page.getByRole('button', { name: /^Like \d/, pressed: true });
  await liked.waitFor();
  // The pressed state alone does not prove that the like has been stored. The pause gives the
  // request time to finish before the reload would cut it off.
  await page.waitForTimeout(500);
  await page.reload();
  await liked.waitFor();

  const before = await readFirstPostText(phone);
  // Cancelling the notice must not start a generation, so no progress message may exist once the
  // dialog has gone.
  await phone.press('Refresh posts');
  await phone.press('Cancel');
  await findAiNoticeModal(phone).waitFor({ state: 'detached' });
  assert.equal(await findProgressMessage(phone).count(), 0);
  await page.waitForTimeout(500);
  await phone.press('Refresh posts');
  await confirmAiNotice(phone);
  await findProgressMessage(phone).waitFor();
  // Reloading in the middle of the generation checks that the new posts arrive anyway. The like
  // buttons are awaited first, because waiting for "detached" also succeeds on a page that has not
  // rendered anything yet.
  await page.reload();
  await findLikeButtons(phone).first().waitFor();
  await findProgressMessage(phone).waitFor({ state: 'detached' });
  assert.notEqual(await readFirstPostText(phone), before);

  await page.goto(`${world.url}/more/bill`);
  await phone.waitForText('-10');
  // Exactly one entry of -10 means that the confirmed refresh was charged once, and that neither
  // the cancelled attempt nor the reload added a second such charge.
  assert.equal(await page.getByText('-10', { exact: true }).count(), 1);
});

test('comments can be generated and deleted, and a deleted post disappears from the feed', async () => {
  const phone = await openCommunity('ben@example.com');
  const { page } = phone;
  await findCommentButtons(phone).first().click();
  await phone.press('Generate more comments');
  await confirmAiNotice(phone);
  // Matches counts from 6 to 19, so the wait goes on while the heading still shows a smaller
  // number, such as "· 5 generated".
  await phone.waitForText(/· ([6-9]|1\d) generated/);
  // The post's page must still work after a reload.
  await page.reload();
  const heading = page.getByRole('heading', { name: /generated/ });
  // Takes the first number in the heading, so "· 8 generated" gives 8 and the text expected after
  // the deletion is "· 7 generated". A heading without digits gives NaN, and the later wait would
  // then time out.
  const readCount = async () => Number(/\d+/.exec(await heading.innerText())?.[0]);
  const generated = await readCount();
  // The last "More" button on the page belongs to a comment, the first one to the post itself. The
  // exact match keeps out longer names that merely contain "More".
  await page.getByRole('button', { name: 'More', exact: true }).last().click();
  await phone.press('Delete comment');
  await phone.waitForText(`· ${generated - 1} generated`);

  await page.getByRole('button', { name: 'More', exact: true }).first().click();
  await phone.press('Delete post');
  await heading.waitFor({ state: 'detached' });
});

test('if new posts cannot be paid for or generated, one error appears and the old posts stay', async () => {
  const phone = await openCommunity('carla@example.com');
  const { page } = phone;
  const before = await readFirstPostText(phone);
  const failure = page.getByText(/^Community update failed/);
  await world.addFault({
    path: COMMUNITY_PATH_PATTERN,
    method: 'POST',
    status: 402,
    body: { code: 1200, message: 'Insufficient balance' },
  });
  await phone.press('Refresh posts');
  await confirmAiNotice(phone);
  await phone.waitForText('Not enough Pirra');
  // The lack of balance has its own message, so the general failure message must not appear as
  // well.
  assert.equal(await failure.count(), 0);
  // Wait, because a button ignores a second press within half a second.
  await page.waitForTimeout(500);

  await world.addFault({ path: COMMUNITY_PATH_PATTERN, method: 'JOB', status: 500, delay: 500 });
  // No notice is confirmed this time, because the consent given above still counts although that
  // attempt failed.
  await phone.press('Refresh posts');
  await failure.waitFor();
  await findProgressMessage(phone).waitFor({ state: 'detached' });
  // The text is compared only after the progress message has gone, so a late change to the feed
  // would be noticed.
  assert.equal(await readFirstPostText(phone), before);
});

/**
 * Finds the switch for automatic new posts. The switch is off by default, because new posts cost
 * Pirra, the app's currency.
 */
const findAutomaticRefreshSwitch = ({ page }: SimulatedPhoneInBrowser, isOn: boolean) =>
  page.getByRole('switch', { name: 'Refresh posts automatically', checked: isOn });

test('if automatic refresh is on, each visit from the chat generates new posts once', async () => {
  const phone = await openCommunity('dora@example.com');
  const { page } = phone;
  await phone.press('Back');
  await phone.composer.waitFor();
  // The chat's menu, which contains "Community", is still open.
  await phone.press('Community');
  await findLikeButtons(phone).first().waitFor();
  // The absence of a message cannot be awaited. The pause gives an unwanted refresh time to show
  // itself before the count is taken.
  await page.waitForTimeout(1000);
  assert.equal(await findProgressMessage(phone).count(), 0);

  await phone.press('Community settings');
  await findAutomaticRefreshSwitch(phone, false).click();
  await findAutomaticRefreshSwitch(phone, true).waitFor();
  // The first "Back" leaves the settings, the second leaves the community for the chat. Only an
  // entry from there counts as a new visit.
  await phone.press('Back');
  await phone.press('Back');
  await phone.press('Community');
  await findProgressMessage(phone).waitFor();
  await findProgressMessage(phone).waitFor({ state: 'detached' });
  // Returning from a post and reloading the feed are not visits from the chat, so neither may
  // start another generation.
  await findCommentButtons(phone).first().click();
  await phone.waitForText(/generated/);
  await phone.press('Back');
  await page.reload();
  await findLikeButtons(phone).first().waitFor();
  await page.waitForTimeout(1000);
  assert.equal(await findProgressMessage(phone).count(), 0);
});

test('the first posts arrive for free, even if the page is reloaded during their generation', async () => {
  const phone = await openCommunityForFirstTime('emil@example.com');
  const { page } = phone;
  await page.reload();
  await page.getByRole('progressbar').first().waitFor();
  // No post may be visible yet. Otherwise the reload would have come after the generation, and the
  // test would prove nothing.
  assert.equal(await findLikeButtons(phone).count(), 0);
  await findLikeButtons(phone).first().waitFor();

  await page.goto(`${world.url}/more/bill`);
  // Waits for an entry that must be there, because on a bill that is still loading the search for
  // negative amounts would find nothing and pass.
  await phone.waitForText('Sign-up reward');
  assert.equal(await page.getByText(/^-\d/).count(), 0);
});

test('a setting that fails to save is reverted, and "Only NPCs can post" takes effect', async () => {
  const phone = await openCommunity('fred@example.com');
  const { page } = phone;
  // Counts the posts by their like buttons, and Noa's posts by the buttons whose name starts with
  // "Noa" and continues with more text.
  const count = async () => ({
    all: await findLikeButtons(phone).count(),
    byNoa: await page.getByRole('button', { name: /^Noa \S/ }).count(),
  });
  const before = await count();
  const findNpcSwitch = (isOn: boolean) =>
    page.getByRole('switch', { name: 'Only NPCs can post', checked: isOn });

  await phone.press('Community settings');
  await findAutomaticRefreshSwitch(phone, false).click();
  await findNpcSwitch(true).waitFor();
  // The delay keeps the failing request open for half a second, so that the switch can be seen in
  // its new position before it is reverted.
  await world.addFault({ path: COMMUNITY_PATH_PATTERN, method: 'PATCH', status: 500, delay: 500 });
  await findNpcSwitch(true).click();
  await findNpcSwitch(false).waitFor();
  await phone.waitForText('Save failed. Please try again later.');
  // This locator matches only a switch that is on, so the click can succeed only after the failed
  // change has been reverted.
  await findNpcSwitch(true).click();
  await findNpcSwitch(false).waitFor();

  await phone.press('Back');
  await phone.press('Refresh posts');
  await confirmAiNotice(phone);
  await findProgressMessage(phone).waitFor();
  await findProgressMessage(phone).waitFor({ state: 'detached' });
  // Wait, because the posts render a moment after the progress message has disappeared.
  await page.waitForTimeout(300);
  const after = await count();
  assert(after.byNoa > before.byNoa);
  // Every added post must be Noa's. If the feed grows from 4 to 6 posts, Noa's share must also
  // grow by 2.
  assert.equal(after.all - before.all, after.byNoa - before.byNoa);
});

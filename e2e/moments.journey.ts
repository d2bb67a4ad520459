import assert from 'node:assert/strict';
import path from 'node:path';
import { after, before, test } from 'node:test';
import { type SimulatedPhoneInBrowser, TestBackendAndBrowser } from './support/world';

let world: TestBackendAndBrowser;
before(async () => {
  world = await TestBackendAndBrowser.open();
});
after(() => world.close());

const PHOTO_FILE = path.resolve('assets/images/gift-message.png');
const findMomentsTab = ({ page }: SimulatedPhoneInBrowser) =>
  page.getByRole('tab', { name: /Moments/ });
const findTextField = ({ page }: SimulatedPhoneInBrowser) =>
  page.getByRole('textbox', { name: 'Share your thoughts...' });

/** Waits half a second, because buttons ignore a second press within this time. */
const waitForDoublePressTimeout = ({ page }: SimulatedPhoneInBrowser) => page.waitForTimeout(500);

async function enterMomentText(phone: SimulatedPhoneInBrowser, text: string): Promise<void> {
  await findMomentsTab(phone).click();
  await phone.press('Post');
  await findTextField(phone).fill(text);
}

async function choosePhoto(
  phone: SimulatedPhoneInBrowser,
  file: string | { name: string; mimeType: string; buffer: Buffer },
): Promise<void> {
  await waitForDoublePressTimeout(phone);
  const chooser = phone.page.waitForEvent('filechooser');
  await phone.press('Image');
  await (await chooser).setFiles(file);
}

async function sendAndWaitForReply(
  phone: SimulatedPhoneInBrowser,
  role: string,
  text: string,
): Promise<void> {
  const before = await phone.page.getByRole('group', { name: role, exact: true }).count();
  await phone.sendMessage(text);
  await phone.waitForMoreMessages(role, before);
  await phone.page.getByLabel(`${role} is typing`).waitFor({ state: 'detached' });
}

test('a role likes and comments on a moment, and the user replies', async () => {
  const phone = await world.phone();
  const { page } = phone;
  await phone.signIn('anna@example.com');
  await enterMomentText(phone, 'First snow');
  await phone.press('Post');
  await phone.waitForText('Moment posted!');

  await page.getByRole('tab', { name: /Messages/ }).click();
  await phone.openChat('Noa');
  for (const text of ['Hello!', 'Did you look outside?', 'What are you reading?']) {
    await sendAndWaitForReply(phone, 'Noa', text);
  }
  await phone.press('Back');
  await page.getByRole('tab', { name: '2 Moments' }).click();

  await phone.press('Notifications 2');
  await page.getByRole('button', { name: 'Noa liked your moment' }).waitFor();
  await page.getByRole('button', { name: /^Noa commented on your moment/ }).click();
  await phone.waitForText('First snow');
  await page.getByRole('button', { name: /^Noa.+ ago/ }).click();
  const answer = page.getByRole('textbox', { name: 'Reply to Noa...' });
  await answer.fill('This is a forbidden word');
  await phone.press('Send');
  await phone.waitForText(/sensitive words/);
  assert.equal(await answer.inputValue(), 'This is a forbidden word');
  await answer.fill('Come over, then');
  await waitForDoublePressTimeout(phone);
  await phone.press('Send');
  await page.getByRole('button', { name: /^Robin.+Come over, then/ }).waitFor();

  await phone.press('Back');
  await phone.press('Back');
  await page.getByRole('button', { name: 'Notifications', exact: true }).waitFor();
});

test('a photo is posted with its text, and a rejected moment can be edited and posted again', async () => {
  const phone = await world.phone();
  const { page } = phone;
  const picture = page.getByRole('button', { name: 'View image' });
  await phone.signIn('ben@example.com');

  await enterMomentText(phone, 'A present');
  await choosePhoto(phone, PHOTO_FILE);
  await page.getByRole('button', { name: 'Delete Image' }).waitFor();
  await choosePhoto(phone, {
    name: 'a.gif',
    mimeType: 'image/gif',
    buffer: Buffer.from('GIF89a'),
  });
  await phone.waitForText(/^Only PNG/);
  await phone.press('OK');
  await page.getByRole('button', { name: 'Delete Image' }).waitFor();
  await world.addFault({ path: '/v1/ai/image/understand/async', delay: 1500 });
  await phone.press('Post');
  await phone.waitForText('Sending...');
  await page.getByText('Sending...').waitFor({ state: 'detached' });
  await page.reload();
  await picture.waitFor();

  await enterMomentText(phone, 'Another present');
  await choosePhoto(phone, PHOTO_FILE);
  await page.getByRole('button', { name: 'Delete Image' }).waitFor();
  await world.addFault({
    path: '/v1/ai/image/understand/details',
    status: 200,
    body: { status: 'rejected' },
  });
  await phone.press('Post');
  await phone.press('Edit again');
  await phone.waitForText('Draft restored');
  assert.equal(await findTextField(phone).inputValue(), 'Another present');
  await page.getByRole('button', { name: 'Delete Image' }).waitFor();
  await phone.press('Post');
  await phone.waitForText('Moment posted!');
  await picture.nth(1).waitFor();
});

async function postMoment(phone: SimulatedPhoneInBrowser, text: string): Promise<void> {
  await enterMomentText(phone, text);
  await phone.press('Post');
  await phone.waitForText('Moment posted!');
}

async function deleteMoment(phone: SimulatedPhoneInBrowser, text: string): Promise<void> {
  await findMomentsTab(phone).click();
  await phone.page
    .getByRole('button', { name: new RegExp(text) })
    .first()
    .click();
  await phone.press('More');
  await phone.press('Delete moment');
  await phone.waitForText('Moment deleted');
}

test('moments posted and deleted on two devices are merged at the next sign-in', async () => {
  const address = 'mona@example.com';
  const first = await world.phone();
  await first.signIn(address);
  await postMoment(first, 'Known to both');
  await first.signOut();

  const second = await world.phone();
  await second.signIn(address);
  await findMomentsTab(second).click();
  await second.waitForText('Known to both');
  await first.signIn(address);
  await findMomentsTab(first).click();
  await first.waitForText('Known to both');

  await postMoment(first, 'From the first');
  await postMoment(second, 'From the second');
  await deleteMoment(second, 'Known to both');
  for (const phone of [first, second]) await phone.signOut();

  for (const phone of [first, second]) {
    await phone.signIn(address);
    await findMomentsTab(phone).click();
    for (const text of ['From the first', 'From the second']) await phone.waitForText(text);
    assert.equal(await phone.page.getByText('Known to both').count(), 0);
    assert.equal(await phone.page.getByText('From the first').filter({ visible: true }).count(), 1);
  }
});

test('the draft of a moment survives a cancel, a reload and a network error', async () => {
  const phone = await world.phone();
  const { page, context } = phone;
  await phone.signIn('nils@example.com');
  await enterMomentText(phone, 'Half a thought');
  await phone.press('Cancel');
  await waitForDoublePressTimeout(phone);
  await phone.press('Post');
  await phone.waitForText('Draft restored');
  await page.reload();
  await findTextField(phone).waitFor();
  await context.setOffline(true);
  await phone.press('Post');
  await phone.waitForText('Post failed, please try again');
  await phone.press('OK');
  assert.equal(await findTextField(phone).inputValue(), 'Half a thought');

  await context.setOffline(false);
  await waitForDoublePressTimeout(phone);
  await phone.press('Post');
  await phone.waitForText('Moment posted!');
  await findMomentsTab(phone).click();
  await phone.press('Post');
  assert.equal(await findTextField(phone).inputValue(), '');
});

test("deleting a role's moment needs confirmation", async () => {
  const phone = await world.phone();
  const { page } = phone;
  await phone.signIn('olga@example.com');
  await phone.openChat('Noa');
  for (const text of ['Hello!', 'How are you?', 'Please post something']) {
    await sendAndWaitForReply(phone, 'Noa', text);
  }
  await phone.press('Back');
  await findMomentsTab(phone).click();
  await phone.press('Noa');
  const moment = page.getByRole('button', { name: /^Noa .+/ }).filter({ visible: true });
  const askToDelete = async () => {
    await phone.press('More');
    await phone.press('Delete moment');
    await phone.waitForText('Delete this moment?');
  };
  await askToDelete();
  await phone.press('Cancel');
  await moment.waitFor();
  await waitForDoublePressTimeout(phone);
  await askToDelete();
  await phone.press('Delete');
  await phone.waitForText('No moments yet');
});

test("the cover photo of a user's moments belongs to the account", async () => {
  const phone = await world.phone();
  const { page } = phone;
  const cover = page.locator('img[src^="blob:"]').filter({ visible: true }).first();
  const openOwnFeed = async (text: string) => {
    await postMoment(phone, text);
    await phone.press('Robin');
    await page.getByRole('button', { name: 'Change cover' }).waitFor();
  };
  await phone.signIn('pia@example.com');
  await openOwnFeed('Mine');
  const chooser = page.waitForEvent('filechooser');
  await phone.press('Change cover');
  await (await chooser).setFiles(PHOTO_FILE);
  await page.getByRole('button', { name: 'OK', disabled: false }).waitFor();
  await phone.press('OK');
  await phone.waitForText('Cover updated');
  await cover.waitFor();
  await page.getByRole('dialog').waitFor({ state: 'hidden' });
  await phone.press('Back');
  await phone.signOut();

  await phone.signIn('quentin@example.com');
  await openOwnFeed('Somebody else');
  assert.equal(await cover.count(), 0);
  await phone.press('Back');
  await phone.signOut();

  await phone.signIn('pia@example.com');
  await findMomentsTab(phone).click();
  await phone.press('Robin');
  await cover.waitFor();
});

import assert from 'node:assert/strict';
import path from 'node:path';
import { after, before, test } from 'node:test';
import { type SimulatedPhoneInBrowser, TestBackendAndBrowser } from './support/world';

let world: TestBackendAndBrowser;
before(async () => {
  world = await TestBackendAndBrowser.open();
});
after(() => world.close());

const photoFile = path.join(__dirname, '../backend/seed/pictures/paper-moon.jpg');

const findField = (phone: SimulatedPhoneInBrowser, name: string) =>
  phone.page.getByRole('textbox', { name, exact: true });

async function showNewRoleForm(phone: SimulatedPhoneInBrowser): Promise<void> {
  await phone.press('Add a contact');
  await phone.page.getByRole('menuitem', { name: 'Create a character' }).click();
  await phone.press('Personal');
}

/** Waits half a second before saving, because buttons ignore a second press within this time. */
async function waitHalfSecondAndPressSave(phone: SimulatedPhoneInBrowser): Promise<void> {
  await phone.page.waitForTimeout(500);
  await phone.press('Save');
}

/** Fills in the basic editor for roles. The keys of `role` are the labels of text fields. */
async function fillRoleForm(
  phone: SimulatedPhoneInBrowser,
  role: Record<string, string>,
): Promise<void> {
  await phone.page.getByRole('radio', { name: 'Female' }).click();
  for (const [name, text] of Object.entries(role)) await findField(phone, name).fill(text);
}

async function openRoleEditor(phone: SimulatedPhoneInBrowser, role: string): Promise<void> {
  await phone.openChat(role);
  const id = new URL(phone.page.url()).searchParams.get('id');
  await phone.page.goto(`${world.url}/chat/role-detail?id=${id}`);
  await phone.press('Edit');
  await findField(phone, 'Nickname').waitFor();
}

test('a role is created once, without forbidden words, and with the latest texts', async () => {
  const phone = await world.phone();
  await phone.signIn('anna@example.com');
  await showNewRoleForm(phone);
  await phone.press('Save');
  await phone.waitForText("Enter the character's name");

  await fillRoleForm(phone, {
    Nickname: 'Juno',
    Creator: 'Anna',
    'Character Settings': 'A sailor with a forbidden word on her arm',
    Greeting: 'Ahoy!',
  });
  await world.addFault({ path: '/v1/bot/', method: 'POST', loseAnswer: true });
  await waitHalfSecondAndPressSave(phone);
  await phone.waitForText('Creation failed. Please try again later.');
  assert.doesNotMatch(await findField(phone, 'Character Settings').inputValue(), /forbidden/);

  await findField(phone, 'Character Settings').fill('A sailor who is afraid of water');
  await waitHalfSecondAndPressSave(phone);
  await phone.composer.waitFor();
  await phone.waitForMoreMessages('Juno', 0);
  assert.match((await phone.readMessages('Juno'))[0]!, /Ahoy!/);
  await phone.press('Back');
  await phone.page.getByRole('tab', { name: 'Messages' }).waitFor();

  const other = await world.phone();
  await other.signIn('anna@example.com');
  await other.waitForText('Juno');
  assert.equal(await other.page.getByRole('button', { name: /Juno/ }).count(), 1);
  await openRoleEditor(other, 'Juno');
  assert.match(await findField(other, 'Character Settings').inputValue(), /afraid of water/);
});

test('editing a role keeps its other data, and leaving with unsaved changes asks for confirmation', async () => {
  const phone = await world.phone();
  await phone.signIn('ben@example.com');
  const updateStoredNoa = (changes: object = {}) =>
    phone.page.evaluate((storedChanges) => {
      const roles = JSON.parse(localStorage.getItem('contacts')!) as { name: string }[];
      const noa = roles.find(({ name }) => name === 'Noa')!;
      Object.assign(noa, storedChanges);
      localStorage.setItem('contacts', JSON.stringify(roles));
      return noa as Record<string, unknown>;
    }, changes);
  const autoSummary = { enabled: true, interval: 50, lastSummaryIndex: 7, summary: 'Of dogs' };
  // Leave the app first, because the running app would overwrite the change with its own copy.
  await phone.page.goto(`${world.url}/favicon.ico`);
  await updateStoredNoa({ autoSummary });
  await phone.page.goto(world.url);

  await openRoleEditor(phone, 'Noa');
  await findField(phone, 'Character Settings').fill('Noa grows tomatoes on the moon');
  await findField(phone, 'Common Expressions').fill('');
  await findField(phone, 'Creator').fill('Ben');
  await phone.press('Save');
  await phone.waitForText('Saved successfully');

  await phone.page.goto(world.url);
  await openRoleEditor(phone, 'Noa');
  const persona = findField(phone, 'Character Settings');
  assert.equal(await persona.inputValue(), 'Noa grows tomatoes on the moon');
  assert.equal(await findField(phone, 'Common Expressions').inputValue(), '');
  const { autoSummary: kept } = await updateStoredNoa();
  assert.equal((kept as { summary: string }).summary, 'Of dogs');

  await persona.fill('Half a thought');
  // Pause briefly, because no real user goes back within milliseconds of typing.
  await phone.page.waitForTimeout(200);
  await phone.page.goBack();
  await phone.waitForText('You have unsaved changes. Save them?');
  await phone.press('Cancel');
  assert.equal(await persona.inputValue(), 'Half a thought');
});

test('a cropped avatar is shown before and after saving', async () => {
  const phone = await world.phone();
  const { page } = phone;
  await phone.signIn('cleo@example.com');
  await showNewRoleForm(phone);
  const openAlbum = async (button: string) => {
    const chooser = page.waitForEvent('filechooser');
    await phone.press(button);
    return chooser;
  };

  const noPicture = { name: 'face.jpg', mimeType: 'image/jpeg', buffer: Buffer.from('a text') };
  await (await openAlbum('Change avatar')).setFiles(noPicture);
  await phone.waitForText('Image processing failed, please try again');
  const album = await openAlbum('Cancel');
  await album.element().dispatchEvent('cancel');
  await page.getByRole('dialog').waitFor({ state: 'detached' });

  await (await openAlbum('Change avatar')).setFiles(photoFile);
  await page.getByRole('button', { name: 'OK', disabled: false }).waitFor();
  await page.mouse.move(195, 350);
  await page.mouse.wheel(0, -300);
  await phone.press('OK');
  const getAvatarUrl = (name: string | RegExp) =>
    page.getByRole('button', { name }).locator('img[src*="/storage/image/"]').getAttribute('src');
  const avatarUrl = await getAvatarUrl('Change avatar');

  await fillRoleForm(phone, { Nickname: 'Luna', Creator: 'Cleo' });
  await phone.press('Save');
  await phone.composer.waitFor();
  await phone.press('Back');
  assert.equal(await getAvatarUrl(/Luna/), avatarUrl);
});

test('arrow keys control the photo preview, not the carousel behind it', async () => {
  const phone = await world.phone();
  const { page } = phone;
  await phone.signIn('dora@example.com');
  await showNewRoleForm(phone);
  await phone.press('Background images');
  const lastCard = page.getByRole('button', { name: /. Background images$/ });
  const pickTwo = async () => {
    const chooser = page.waitForEvent('filechooser');
    await lastCard.click();
    await (await chooser).setFiles([photoFile, photoFile]);
    await phone.waitForText('1/2');
    // Pause for as long as a real user needs before the next key press.
    await page.waitForTimeout(500);
  };
  const pressArrowKey = async (key: string) => {
    await page.keyboard.press(key);
    await page.waitForTimeout(500);
    return lastCard.evaluate((card) => card.getBoundingClientRect().x);
  };

  await pickTwo();
  await phone.press('Save');
  await page.getByRole('button', { name: 'Delete 2/2' }).waitFor();
  await lastCard.scrollIntoViewIfNeeded();
  await page.waitForTimeout(500);
  const previousCardPosition = await pressArrowKey('ArrowLeft');
  await pressArrowKey('ArrowRight');
  await pickTwo();
  await page.keyboard.press('ArrowLeft');
  await phone.waitForText('2/2');
  await phone.press('Back');
  await lastCard.waitFor();
  assert.equal(await pressArrowKey('ArrowLeft'), previousCardPosition);
});

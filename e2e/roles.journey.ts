import assert from 'node:assert/strict';
import path from 'node:path';
import { after, before, test } from 'node:test';
import { type Phone, World } from './support/world';

let world: World;
before(async () => {
  world = await World.open();
});
after(() => world.close());

const photo = path.join(__dirname, '../backend/seed/pictures/paper-moon.jpg');

const field = (phone: Phone, name: string) =>
  phone.page.getByRole('textbox', { name, exact: true });

async function openNewRole(phone: Phone): Promise<void> {
  await phone.press('Add a contact');
  await phone.page.getByRole('menuitem', { name: 'Create a character' }).click();
  await phone.press('Personal');
}

/** The app takes a press that follows another within half a second for a slip of the hand. */
async function saveAgain(phone: Phone): Promise<void> {
  await phone.page.waitForTimeout(500);
  await phone.press('Save');
}

/** A role as its user tells of it in the basic editor. */
async function describe(phone: Phone, role: Record<string, string>): Promise<void> {
  await phone.page.getByRole('radio', { name: 'Female' }).click();
  for (const [name, text] of Object.entries(role)) await field(phone, name).fill(text);
}

async function openEditor(phone: Phone, role: string): Promise<void> {
  await phone.openChat(role);
  const id = new URL(phone.page.url()).searchParams.get('id');
  await phone.page.goto(`${world.url}/chat/role-detail?id=${id}`);
  await phone.press('Edit');
  await field(phone, 'Nickname').waitFor();
}

test('a role is made once, without the words that may not stand, and with the newest texts', async () => {
  const phone = await world.phone();
  await phone.signIn('anna@example.com');
  await openNewRole(phone);
  await phone.press('Save');
  await phone.sees("Enter the character's name");

  await describe(phone, {
    Nickname: 'Juno',
    Creator: 'Anna',
    'Character Settings': 'A sailor with a forbidden word on her arm',
    Greeting: 'Ahoy!',
  });
  await world.addFault({ path: '/v1/bot/', method: 'POST', loseAnswer: true });
  await saveAgain(phone);
  await phone.sees('Creation failed. Please try again later.');
  assert.doesNotMatch(await field(phone, 'Character Settings').inputValue(), /forbidden/);

  await field(phone, 'Character Settings').fill('A sailor who is afraid of water');
  await saveAgain(phone);
  await phone.composer.waitFor();
  await phone.hears('Juno', 0);
  assert.match((await phone.bubblesOf('Juno'))[0]!, /Ahoy!/);
  await phone.press('Back');
  await phone.page.getByRole('tab', { name: 'Messages' }).waitFor();

  const other = await world.phone();
  await other.signIn('anna@example.com');
  await other.sees('Juno');
  assert.equal(await other.page.getByRole('button', { name: /Juno/ }).count(), 1);
  await openEditor(other, 'Juno');
  assert.match(await field(other, 'Character Settings').inputValue(), /afraid of water/);
});

test('an edit changes what was edited, and going back asks before it is lost', async () => {
  const phone = await world.phone();
  await phone.signIn('ben@example.com');
  const readNoa = (learned: object = {}) =>
    phone.page.evaluate((news) => {
      const roles = JSON.parse(localStorage.getItem('contacts')!) as { name: string }[];
      const noa = roles.find(({ name }) => name === 'Noa')!;
      Object.assign(noa, news);
      localStorage.setItem('contacts', JSON.stringify(roles));
      return noa as Record<string, unknown>;
    }, learned);
  const autoSummary = { enabled: true, interval: 50, lastSummaryIndex: 7, summary: 'Of dogs' };
  // A running app would write its own copy over it.
  await phone.page.goto(`${world.url}/favicon.ico`);
  await readNoa({ autoSummary });
  await phone.page.goto(world.url);

  await openEditor(phone, 'Noa');
  await field(phone, 'Character Settings').fill('Noa grows tomatoes on the moon');
  await field(phone, 'Common Expressions').fill('');
  await field(phone, 'Creator').fill('Ben');
  await phone.press('Save');
  await phone.sees('Saved successfully');

  await phone.page.goto(world.url);
  await openEditor(phone, 'Noa');
  const persona = field(phone, 'Character Settings');
  assert.equal(await persona.inputValue(), 'Noa grows tomatoes on the moon');
  assert.equal(await field(phone, 'Common Expressions').inputValue(), '');
  const { autoSummary: kept } = await readNoa();
  assert.equal((kept as { summary: string }).summary, 'Of dogs');

  await persona.fill('Half a thought');
  // No hand is on the browser's Back in the same moment.
  await phone.page.waitForTimeout(200);
  await phone.page.goBack();
  await phone.sees('You have unsaved changes. Save them?');
  await phone.press('Cancel');
  assert.equal(await persona.inputValue(), 'Half a thought');
});

test('a new face is cropped by hand, and shows before and after it is saved', async () => {
  const phone = await world.phone();
  const { page } = phone;
  await phone.signIn('cleo@example.com');
  await openNewRole(phone);
  const openAlbum = async (button: string) => {
    const chooser = page.waitForEvent('filechooser');
    await phone.press(button);
    return chooser;
  };

  const noPicture = { name: 'face.jpg', mimeType: 'image/jpeg', buffer: Buffer.from('a text') };
  await (await openAlbum('Change avatar')).setFiles(noPicture);
  await phone.sees('Image processing failed, please try again');
  const album = await openAlbum('Cancel');
  await album.element().dispatchEvent('cancel');
  await page.getByRole('dialog').waitFor({ state: 'detached' });

  await (await openAlbum('Change avatar')).setFiles(photo);
  await page.getByRole('button', { name: 'OK', disabled: false }).waitFor();
  await page.mouse.move(195, 350);
  await page.mouse.wheel(0, -300);
  await phone.press('OK');
  const faceIn = (name: string | RegExp) =>
    page.getByRole('button', { name }).locator('img[src*="/storage/image/"]').getAttribute('src');
  const face = await faceIn('Change avatar');

  await describe(phone, { Nickname: 'Luna', Creator: 'Cleo' });
  await phone.press('Save');
  await phone.composer.waitFor();
  await phone.press('Back');
  assert.equal(await faceIn(/Luna/), face);
});

test('arrow keys turn the photos that were just picked, and not the cards below', async () => {
  const phone = await world.phone();
  const { page } = phone;
  await phone.signIn('dora@example.com');
  await openNewRole(phone);
  await phone.press('Background images');
  const last = page.getByRole('button', { name: /. Background images$/ });
  const pickTwo = async () => {
    const chooser = page.waitForEvent('filechooser');
    await last.click();
    await (await chooser).setFiles([photo, photo]);
    await phone.sees('1/2');
    // No hand is on the keys before the page has come.
    await page.waitForTimeout(500);
  };
  const turnTo = async (key: string) => {
    await page.keyboard.press(key);
    await page.waitForTimeout(500);
    return last.evaluate((card) => card.getBoundingClientRect().x);
  };

  await pickTwo();
  await phone.press('Save');
  await page.getByRole('button', { name: 'Delete 2/2' }).waitFor();
  await last.scrollIntoViewIfNeeded();
  await page.waitForTimeout(500);
  const oneBefore = await turnTo('ArrowLeft');
  await turnTo('ArrowRight');
  await pickTwo();
  await page.keyboard.press('ArrowLeft');
  await phone.sees('2/2');
  await phone.press('Back');
  await last.waitFor();
  assert.equal(await turnTo('ArrowLeft'), oneBefore);
});

import assert from 'node:assert/strict';
import path from 'node:path';
import { after, before, test } from 'node:test';
import { type Phone, World } from './support/world';

let world: World;
before(async () => {
  world = await World.open();
});
after(() => world.close());

const noCrash = (phone: Phone) => assert.deepEqual(phone.crashes, []);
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
  noCrash(phone);
  noCrash(other);
});

test('an edit touches what was edited, and is not lost by going back', async () => {
  const phone = await world.phone();
  await phone.signIn('ben@example.com');
  const learned = { memories: 'Ben has a dog', autoSummary: { summary: 'They talked of dogs' } };
  await phone.page.evaluate((known) => {
    const roles = JSON.parse(localStorage.getItem('contacts')!);
    for (const role of roles) Object.assign(role, known);
    localStorage.setItem('contacts', JSON.stringify(roles));
  }, learned);
  await phone.page.reload();

  await openEditor(phone, 'Noa');
  await field(phone, 'Character Settings').fill('Noa grows tomatoes on the moon');
  await field(phone, 'Common Expressions').fill('');
  await phone.press('Save');
  await phone.sees('Saved successfully');
  await openEditor(phone, 'Noa');
  assert.equal(await field(phone, 'Character Settings').inputValue(), 'x');
});

import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import { type Phone, World } from './support/world';

let world: World;
before(async () => {
  world = await World.open();
});
after(() => world.close());

const noCrash = (phone: Phone) => assert.deepEqual(phone.crashes, []);

test('a new user signs in, talks to a role, and finds everything again', async () => {
  const phone = await world.phone();
  await phone.signIn('anna@example.com');
  await phone.openChat('Noa');
  await phone.hears('Noa', 0);
  const greeting = (await phone.bubblesOf('Noa')).length;

  await phone.say('Hello! What are you reading?');
  await phone.sees('Hello! What are you reading?');
  await phone.page.getByLabel('Noa is typing').waitFor();
  await phone.hears('Noa', greeting);
  await phone.page.getByLabel('Noa is typing').waitFor({ state: 'detached' });
  const said = await phone.bubblesOf('Noa');
  assert(said.length > greeting);

  await phone.page.reload();
  await phone.sees('Hello! What are you reading?');
  assert.deepEqual(await phone.bubblesOf('Noa'), said);

  await phone.page.goto(world.url);
  await phone.page.getByRole('button', { name: /Noa/ }).first().waitFor();
  noCrash(phone);
});

test('words written without a network wait, and go out when it returns', async () => {
  const phone = await world.phone();
  await phone.signIn('ben@example.com');
  await phone.openChat('Elias');
  await phone.hears('Elias', 0);
  const before = (await phone.bubblesOf('Elias')).length;

  await phone.context.setOffline(true);
  await phone.say('Written in a tunnel');
  await phone.sees('Written in a tunnel');
  await phone.sees('Waiting');

  await phone.context.setOffline(false);
  await phone.hears('Elias', before);
  await phone.page.getByText('Waiting').waitFor({ state: 'detached' });

  // A second phone shows what the server has: the words, once.
  const other = await world.phone();
  await other.signIn('ben@example.com');
  await other.openChat('Elias');
  await other.sees('Written in a tunnel');
  const mine = await other.bubblesOf('Me');
  assert.equal(mine.filter((text) => text.includes('Written in a tunnel')).length, 1);
  noCrash(phone);
  noCrash(other);
});

test('a second tab says that the app is open elsewhere, and takes over', async () => {
  const phone = await world.phone();
  await phone.signIn('cleo@example.com');
  const tab = await phone.context.newPage();
  await tab.goto(world.url);
  await tab.getByRole('button', { name: 'Continue here' }).click();
  await phone.page.getByRole('button', { name: 'Continue here' }).waitFor();
  await tab.getByRole('button', { name: /Noa/ }).first().click();
  await tab.getByRole('textbox', { name: 'Message…' }).waitFor();
  noCrash(phone);
});

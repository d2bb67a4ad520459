import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import { World } from './support/world';

let world: World;
before(async () => {
  world = await World.open();
});
after(() => world.close());

test('a second tab on the same chat leaves the reply to the first one', async () => {
  const phone = await world.phone();
  await phone.signIn('anna@example.com');
  await phone.openChat('Mika');
  await phone.hears('Mika', 0);
  const greeting = (await phone.bubblesOf('Mika')).length;

  // From then on any tab can see that the role owes an answer.
  const isKnown = [/completions\/async/, /messages\/batch-import/].map((url) =>
    phone.page.waitForResponse(url),
  );
  await phone.say('Who is there?');
  await Promise.all(isKnown);
  const tab = await phone.context.newPage();
  await tab.goto(phone.page.url());
  await tab.getByRole('button', { name: 'Continue here' }).waitFor();
  assert.equal(await tab.getByRole('textbox').count(), 0);

  await phone.hears('Mika', greeting);
  await phone.page.getByLabel('Mika is typing').waitFor({ state: 'detached' });
  // A second reply would be as far by now, and come in with the next start.
  await tab.waitForTimeout(1000);
  const said = await phone.bubblesOf('Mika');
  await phone.page.reload();
  await phone.sees(said.at(-1)!.split('\n')[0]!);
  await phone.page.waitForTimeout(2000);
  assert.deepEqual(await phone.bubblesOf('Mika'), said);
});

import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import { TestBackendAndBrowser } from './support/world';

let world: TestBackendAndBrowser;
before(async () => {
  world = await TestBackendAndBrowser.open();
});
after(() => world.close());

test('a second tab does not request the reply that the first tab is waiting for', async () => {
  const phone = await world.phone();
  await phone.signIn('anna@example.com');
  await phone.openChat('Mika');
  await phone.waitForMoreMessages('Mika', 0);
  const greeting = (await phone.readMessages('Mika')).length;

  // Open the second tab only after the first tab has sent the message and requested the reply.
  // Before that, the second tab could not know about the reply.
  const isKnown = [/completions\/async/, /messages\/batch-import/].map((url) =>
    phone.page.waitForResponse(url),
  );
  await phone.sendMessage('Who is there?');
  await Promise.all(isKnown);
  const tab = await phone.context.newPage();
  await tab.goto(phone.page.url());
  await tab.getByRole('button', { name: 'Continue here' }).waitFor();
  assert.equal(await tab.getByRole('textbox').count(), 0);

  await phone.waitForMoreMessages('Mika', greeting);
  await phone.page.getByLabel('Mika is typing').waitFor({ state: 'detached' });
  // Wait in case the second tab wrongly requests another reply, which the reload would show.
  await tab.waitForTimeout(1000);
  const said = await phone.readMessages('Mika');
  await phone.page.reload();
  await phone.waitForText(said.at(-1)!.split('\n')[0]!);
  await phone.page.waitForTimeout(2000);
  assert.deepEqual(await phone.readMessages('Mika'), said);
});

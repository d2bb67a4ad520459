import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import { type SimulatedPhoneInBrowser, TestBackendAndBrowser } from './support/world';

let world: TestBackendAndBrowser;
before(async () => {
  world = await TestBackendAndBrowser.open();
});
after(() => world.close());

const openDiscoveredRole = async ({ page }: SimulatedPhoneInBrowser, role: string) => {
  await page.getByRole('tab', { name: 'Discover' }).click();
  await page.getByRole('button', { name: new RegExp(`^${role}`) }).click();
};
const countChats = ({ page }: SimulatedPhoneInBrowser, role: string) =>
  page.getByRole('button', { name: new RegExp(role) }).count();

test('a discovered role is added once, even if the first response is lost', async () => {
  const phone = await world.phone();
  await phone.signIn('anna@example.com');
  await openDiscoveredRole(phone, 'Iris');
  await world.addFault({ path: '/v1/bot/', method: 'POST', loseAnswer: true });
  await phone.press('Chat');
  await phone.waitForText('The character could not be added. Please try again later.');

  // Wait, because a button ignores a second press within half a second.
  await phone.page.waitForTimeout(600);
  await phone.press('Chat');
  await phone.waitForMoreMessages('Iris', 0);
  assert.equal(
    (await phone.readMessages('Iris'))[0]?.split('\n')[0],
    'Ticket, please. And if you cannot sleep, there is tea in my compartment.',
  );
  await phone.page.goBack();
  await openDiscoveredRole(phone, 'Iris');
  await phone.press('Continue chatting');
  await phone.composer.waitFor();

  const second = await world.phone();
  await second.signIn('anna@example.com');
  await second.page.getByRole('button', { name: /Iris/ }).first().waitFor();
  assert.equal(await countChats(second, 'Iris'), 1);
});

test('a shared link opens the role, or its chat if the role was already added', async () => {
  const phone = await world.phone();
  await phone.signIn('ben@example.com');
  await openDiscoveredRole(phone, 'Selma');
  const id = new URL(phone.page.url()).searchParams.get('botId') ?? '';
  const link = `${world.url}/role/?botId=${Buffer.from(id, 'hex').toString('base64url')}`;

  const tab = await phone.context.newPage();
  await tab.goto(link);
  await tab.getByRole('button', { name: 'Continue here' }).click();
  await tab.getByRole('button', { name: 'Chat', exact: true }).click();
  await tab.getByRole('textbox', { name: 'Message...' }).waitFor();
  await tab.goto(link);
  await tab.getByRole('textbox', { name: 'Message...' }).waitFor();

  await tab.goto(`${world.url}/role/?botId=AAAA`);
  await tab.getByText('Nothing to show right now. Please try again later.').waitFor();
  await tab.getByRole('tab', { name: 'Messages' }).waitFor();
});

import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import { createPlaceholderSpeech } from '../backend/speech/createPlaceholderSpeech';
import { type SimulatedPhoneInBrowser, TestBackendAndBrowser } from './support/world';

let world: TestBackendAndBrowser;
before(async () => {
  world = await TestBackendAndBrowser.open();
});
after(() => world.close());

const speechRecording = createPlaceholderSpeech(
  'Good evening, how was your day? '.repeat(10),
  'm001',
);

async function uploadVoice(phone: SimulatedPhoneInBrowser, name: string): Promise<void> {
  const chooser = phone.page.waitForEvent('filechooser');
  await phone.press('Upload file');
  await (await chooser).setFiles({ name, mimeType: 'audio/wav', buffer: speechRecording });
}

test('a voice can be cloned from a recording, assigned to a role, and deleted', async () => {
  const phone = await world.phone();
  await phone.signIn('fay@example.com');
  await phone.openChat('Noa');
  await phone.page.goto(phone.page.url().replace('/chat?', '/chat/voice?'));

  await phone.press('Create a new voice');
  await phone.page.getByLabel('Voice name').fill('By the fire');
  await uploadVoice(phone, 'fail-clone.wav');
  await phone.press('Create voice');
  await phone.waitForText('Cloning failed: No voice could be heard in the recording.');
  assert.equal(await phone.page.getByLabel('Voice name').inputValue(), 'By the fire');

  await phone.press('Delete');
  await uploadVoice(phone, 'me.wav');
  await phone.press('Create voice');
  await phone.press('Listen');
  await phone.press('Playing...');
  await phone.press('Save');
  const question = phone.page.getByRole('alertdialog');
  await question.getByRole('button', { name: 'Save' }).click();

  const voice = phone.page.getByRole('radio', { name: 'By the fire' });
  await voice.click();
  await phone.page.getByRole('radio', { name: 'By the fire', checked: true }).waitFor();
  // Wait until the app has registered the unsaved change. Otherwise, the page would close without
  // asking whether to save.
  await phone.page.waitForTimeout(500);
  await phone.page.goBack();
  await question.getByRole('button', { name: 'Save' }).click();
  await phone.page.getByRole('tab', { name: 'Messages' }).or(phone.composer).first().waitFor();

  const other = await world.phone();
  await other.signIn('fay@example.com');
  await other.openChat('Noa');
  await other.page.goto(other.page.url().replace('/chat?', '/chat/voice?'));
  const sameVoice = other.page.getByRole('radio', { name: 'By the fire', checked: true });
  await sameVoice.click({ button: 'right' });
  await other.page.getByRole('menuitem', { name: 'Delete' }).click();
  await other.page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await other.waitForText('Voice deleted');
  await other.page.getByRole('radio', { name: 'Never', checked: true }).waitFor();
});

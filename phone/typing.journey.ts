import assert from 'node:assert/strict';
import type { SimulatedView } from './device/SimulatedView';
import type { JourneyTestsByTitle } from './journey';
import { findNoaRoleId } from './screenRoutes';
import { signIn } from './signIn';
import { openFirstChat, sendMessage } from './openFirstChat';
import type { SimulatedUser } from './SimulatedUser';

/** Waits up to three seconds until a field has this text. */
async function waitForText(user: SimulatedUser, field: string, text: string): Promise<void> {
  for (let tries = 0; tries < 100 && (await user.readField(field)) !== text; tries += 1) {
    await user.pause(30);
  }
  assert.equal(await user.readField(field), text, `text of the field "${field}"`);
}

/**
 * Sends a forbidden message, and composes the next word with an input method while the message is
 * refused.
 */
async function typeWhileServerRejectsMessage(user: SimulatedUser): Promise<SimulatedView> {
  await user.type('Message...', 'a forbidden word');
  const { typing } = user.phone.screen;
  const field = await user.waitForKeyboard('Message...');
  await typing.sendAndKeepTyping(field, '');
  while (typing.read(field)) await user.pause(1);
  typing.write(field, 'nihao', { isComposing: true });
  await user.pause(500);
  await waitForText(user, 'Message...', 'nihao');
  return field;
}

const findGroupId = (): string => JSON.parse(localStorage.getItem('groups') ?? '[]')[0].id;

export default {
  async 'the privacy policy can be opened while the keyboard is open'(user) {
    await user.press('E-mail');
    await user.waitForKeyboard('E-mail');
    await user.press(/^Privacy.Policy$/);
    await user.waitUntilGone('E-mail');
  },

  async "a message is sent with the keyboard's correction, and the field is empty afterwards"(
    user,
  ) {
    await signIn(user);
    await openFirstChat(user);
    await user.type('Message...', 'I saw teh', { correction: 'I saw the' });
    await user.press('Send');
    await user.find(user.platform === 'ios' ? 'I saw the' : 'I saw teh');
    await user.pause(200);
    await waitForText(user, 'Message...', '');
    await sendMessage(user, 'sea');
    await user.find('sea');
  },

  async 'letters typed right after sending stay in the field, without the sent text'(user) {
    await user.press('Messages');
    await user.press('Noa');
    await user.type('Message...', 'the wide sea');
    const { typing } = user.phone.screen;
    await typing.sendAndKeepTyping(await user.waitForKeyboard('Message...'), 'A');
    await user.find('the wide sea');
    await user.pause(200);
    await waitForText(user, 'Message...', 'A');
    await user.type('Message...', 'And the sky');
    await user.press('Send');
    await user.find('And the sky');
    await waitForText(user, 'Message...', '');
    await user.press('And the sky');
    assert(
      !user.phone.screen.keyboard.isUp(),
      'The keyboard stays open after a press on a message',
    );
  },

  async 'a rejected message returns to the field, before newly typed text'(user) {
    await user.press('Messages');
    await user.press('Noa');
    await user.type('Message...', 'a forbidden word');
    const { typing } = user.phone.screen;
    await typing.sendAndKeepTyping(await user.waitForKeyboard('Message...'), 'And', () =>
      user.find(/sensitive/),
    );
    await user.pause(200);
    await waitForText(user, 'Message...', 'a forbidden word\nAnd');
  },

  async 'a rejected message returns only after the input method has finished its word'(user) {
    // Skip the rest on Android: its input methods insert only finished words, and the following
    // steps test unfinished words.
    if (user.platform === 'android') return;
    await user.press('Messages');
    await user.press('Noa');
    const field = await typeWhileServerRejectsMessage(user);
    user.phone.screen.typing.write(field, '你好');
    await user.find(/sensitive/);
    await user.pause(200);
    await waitForText(user, 'Message...', 'a forbidden word\n你好');

    await user.type('Message...', '');
    await typeWhileServerRejectsMessage(user);
    await user.back();
    await user.press('Noa');
    await waitForText(user, 'Message...', 'a forbidden word');
  },

  async 'the amount of a transfer can be entered after the note'(user) {
    await user.press('Messages');
    await user.open(`transfer?contactId=${findNoaRoleId()}`);
    await user.type('Note', 'For tea');
    await user.press('Amount');
    for (const key of ['7', '5']) await user.press(key);
    await waitForText(user, 'Amount', '75');
  },

  async 'the list of memories stays visible while one is edited'(user) {
    await user.press('Messages');
    await user.open(`chat/memories?id=${findNoaRoleId()}`);
    const newMemory = 'Write a new memory, then tap Add';
    // The Edit button does nothing until the list of memories has loaded.
    while (!user.query(newMemory)) await user.press('Edit');
    await user.type(newMemory, 'Robin likes tea');
    // While the keyboard is open, the avatar is hidden to save space. Wait until it is hidden.
    await user.pause(400);
    const { tree, frameOf, keyboard } = user.phone.screen;
    const list = tree.getVisibleViews().findLast(({ name }) => name.endsWith('ScrollView'))!;
    const { y, height } = frameOf(list);
    const visibleHeight = Math.min(y + height, keyboard.top()) - y;
    assert(
      visibleHeight > 200,
      `The list of memories has only ${visibleHeight} points above the keyboard`,
    );
    await user.press('Add');
    await waitForText(user, newMemory, '');

    await user.hideKeyboard();
    // This types into the last "Edit" field, at the end of the list. It fails if the app does not
    // move that field above the keyboard.
    await user.type('Edit', 'We met in the rain');
    await user.hideKeyboard();
    await user.press('Save');
    await user.waitUntilGone('Save');
  },

  async "an iPhone's inline predictions are not sent"(user) {
    await user.press('Messages');
    await user.press('Noa');
    await user.type('Message...', 'How are', { prediction: ' you' });
    await user.press('Send');
    await user.find('How are');
  },

  async 'a nickname is saved as displayed, also with input methods'(user) {
    await user.press('Messages');
    await user.open('more/edit');
    await user.press('Robin');
    for (const name of ['Maximilianschm', 'Maximilianschmi', 'Maximilianschmid']) {
      await user.type('Nickname', name);
    }
    await waitForText(user, 'Nickname', 'Maximilianschmi');
    await user.press('Confirm');
    await user.waitUntilGone('Confirm');
    await user.press('Maximilianschmi');
    await user.type('Nickname', 'Anna');
    await user.type('Nickname', 'Anna-Maria Mustermann');
    await waitForText(user, 'Nickname', 'Anna');
    if (user.platform === 'android') return;
    // While an input method composes a Chinese name, its letters may exceed the maximum length.
    await user.type('Nickname', 'yizhixiaoxiaoxiaoniao', { isComposing: true });
    await waitForText(user, 'Nickname', 'yizhixiaoxiaoxiaoniao');
    await user.type('Nickname', '一只小小小鸟');
    await user.press('Confirm');
    await user.waitUntilGone('Confirm');
    await user.press('一只小小小鸟');
    // Saving while the input method is still composing must not store the unfinished letters.
    await user.type('Nickname', 'yizhixiaoxiaoxiaoniao', { isComposing: true });
    await user.press('Confirm');
    await user.waitUntilGone('Confirm');
    await user.find('一只小小小鸟');
  },

  async "a group's name can be typed with an input method"(user) {
    await user.press('Messages');
    await user.press('Add a contact');
    await user.press('Create a group chat');
    await user.find('OK (0/5)');
    for (const name of ['Noa', 'Mika']) await user.press(name);
    await user.press('OK (2/5)');
    await user.find(/You invited Noa、Mika/);
    await user.open(`chat/group/group-info?id=${findGroupId()}`);
    await user.press(/^Group name, /);
    await user.type('Group name', '');
    await user.type('Group name', 'penyou', { isComposing: user.platform === 'ios' });
    await user.type('Group name', '朋友');
    await user.press('Done');
    await user.find('朋友');
  },
} satisfies JourneyTestsByTitle;

import assert from 'node:assert/strict';
import type { View } from './device/View';
import type { Journey } from './journey';
import { findNoa } from './routes';
import { signIn } from './signIn';
import { say, startChat } from './startChat';
import type { User } from './User';

/** Waits up to three seconds for a field to have this text. */
async function shows(user: User, field: string, text: string): Promise<void> {
  for (let tries = 0; tries < 100 && (await user.reads(field)) !== text; tries += 1) {
    await user.pause(30);
  }
  assert.equal(await user.reads(field), text, `What stands in ${field}`);
}

/** Has words refused while an input method makes the next one. */
async function writeOnAfterForbidden(user: User): Promise<View> {
  await user.type('Message...', 'a forbidden word');
  const { typing } = user.phone.screen;
  const field = await user.writesIn('Message...');
  await typing.sendAndWriteOn(field, '');
  while (typing.read(field)) await user.pause(1);
  typing.write(field, 'nihao', { isMaking: true });
  await user.pause(500);
  await shows(user, 'Message...', 'nihao');
  return field;
}

/** Runs in the app. */
const findGroup = (): string => JSON.parse(localStorage.getItem('groups') ?? '[]')[0].id;

/** What keyboards do with a text, and what the app has of it. */
export default {
  async 'what a sign-in agrees to can be read while the keyboard is up'(user) {
    await user.press('E-mail');
    await user.writesIn('E-mail');
    await user.press(/^Privacy.Policy$/);
    await user.gone('E-mail');
  },

  async 'a message leaves with its last word put right, and leaves nothing behind'(user) {
    await signIn(user);
    await startChat(user);
    await user.type('Message...', 'I saw teh', { correction: 'I saw the' });
    await user.press('Send');
    await user.find(user.platform === 'ios' ? 'I saw the' : 'I saw teh');
    await user.pause(200);
    await shows(user, 'Message...', '');
    await say(user, 'sea');
    await user.find('sea');
  },

  async 'who writes on at once has only the new words in the field'(user) {
    await user.press('Messages');
    await user.press('Noa');
    await user.type('Message...', 'the wide sea');
    const { typing } = user.phone.screen;
    await typing.sendAndWriteOn(await user.writesIn('Message...'), 'A');
    await user.find('the wide sea');
    await user.pause(200);
    await shows(user, 'Message...', 'A');
    await user.type('Message...', 'And the sky');
    await user.press('Send');
    await user.find('And the sky');
    await shows(user, 'Message...', '');
    await user.press('And the sky');
    assert(!user.phone.screen.keyboard.isUp(), 'A touch on a message leaves the keyboard open');
  },

  async 'refused words come back before those that are being written'(user) {
    await user.press('Messages');
    await user.press('Noa');
    await user.type('Message...', 'a forbidden word');
    const { typing } = user.phone.screen;
    await typing.sendAndWriteOn(await user.writesIn('Message...'), 'And', () =>
      user.find(/sensitive/),
    );
    await user.pause(200);
    await shows(user, 'Message...', 'a forbidden word\nAnd');
  },

  async 'refused words wait until an input method has finished its word'(user) {
    // Android's write a whole word at once.
    if (user.platform === 'android') return;
    await user.press('Messages');
    await user.press('Noa');
    const field = await writeOnAfterForbidden(user);
    user.phone.screen.typing.write(field, '你好');
    await user.find(/sensitive/);
    await user.pause(200);
    await shows(user, 'Message...', 'a forbidden word\n你好');

    await user.type('Message...', '');
    await writeOnAfterForbidden(user);
    await user.back();
    await user.press('Noa');
    await shows(user, 'Message...', 'a forbidden word');
  },

  async 'an amount can be typed after its note'(user) {
    await user.press('Messages');
    await user.open(`transfer?contactId=${findNoa()}`);
    await user.type('Note', 'For tea');
    await user.press('Amount');
    for (const key of ['7', '5']) await user.press(key);
    await shows(user, 'Amount', '75');
  },

  async 'memories are in sight while one of them is written'(user) {
    await user.press('Messages');
    await user.open(`chat/memories?id=${findNoa()}`);
    const newMemory = 'Write a new memory, then tap Add';
    // The button sleeps until the server's list is there.
    while (!user.look(newMemory)) await user.press('Edit');
    await user.type(newMemory, 'Robin likes tea');
    // The avatar gives its place away.
    await user.pause(400);
    const { tree, frameOf, keyboard } = user.phone.screen;
    const list = tree.views().findLast(({ name }) => name.endsWith('ScrollView'))!;
    const { y, height } = frameOf(list);
    const room = Math.min(y + height, keyboard.top()) - y;
    assert(room > 200, `Above the keyboard there are ${room} points for memories`);
    await user.press('Add');
    await shows(user, newMemory, '');

    await user.hideKeyboard();
    // The last one, over which the keyboard would lie.
    await user.type('Edit', 'We met in the rain');
    await user.hideKeyboard();
    await user.press('Save');
    await user.gone('Save');
  },

  async 'what an iPhone believes will come next is not sent'(user) {
    await user.press('Messages');
    await user.press('Noa');
    await user.type('Message...', 'How are', { guess: ' you' });
    await user.press('Send');
    await user.find('How are');
  },

  async 'a nickname is saved as it stands there'(user) {
    await user.press('Messages');
    await user.open('more/edit');
    await user.press('Robin');
    for (const name of ['Maximilianschm', 'Maximilianschmi', 'Maximilianschmid']) {
      await user.type('Nickname', name);
    }
    await shows(user, 'Nickname', 'Maximilianschmi');
    await user.press('Confirm');
    await user.gone('Confirm');
    await user.press('Maximilianschmi');
    await user.type('Nickname', 'Anna');
    await user.type('Nickname', 'Anna-Maria Mustermann');
    await shows(user, 'Nickname', 'Anna');
    if (user.platform === 'android') return;
    // The letters of a Chinese name need more room than the name.
    await user.type('Nickname', 'yizhixiaoxiaoxiaoniao', { isMaking: true });
    await shows(user, 'Nickname', 'yizhixiaoxiaoxiaoniao');
    await user.type('Nickname', '一只小小小鸟');
    await user.press('Confirm');
    await user.gone('Confirm');
    await user.press('一只小小小鸟');
    // Whoever saves them all the same sees what becomes of them.
    await user.type('Nickname', 'yizhixiaoxiaoxiaoniao', { isMaking: true });
    await user.press('Confirm');
    await user.gone('Confirm');
    await user.find('一只小小小鸟');
  },

  async 'the name of a group can be written with an input method'(user) {
    await user.press('Messages');
    await user.press('Add a contact');
    await user.press('Create a group chat');
    await user.find('OK (0/5)');
    for (const name of ['Noa', 'Mika']) await user.press(name);
    await user.press('OK (2/5)');
    await user.find(/You invited Noa、Mika/);
    await user.open(`chat/group/group-info?id=${findGroup()}`);
    await user.press(/^Group name, /);
    await user.type('Group name', '');
    await user.type('Group name', 'penyou', { isMaking: user.platform === 'ios' });
    await user.type('Group name', '朋友');
    await user.press('Done');
    await user.find('朋友');
  },
} satisfies Journey;

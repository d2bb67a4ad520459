import assert from 'node:assert/strict';
import type { Journey } from './journey';
import { signIn } from './signIn';
import { say, startChat } from './startChat';
import type { User } from './User';

async function shows(user: User, field: string, text: string): Promise<void> {
  assert.equal(await user.reads(field), text, `What stands in ${field}`);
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

import assert from 'node:assert/strict';
import type { Journey } from './journey';
import { signIn } from './signIn';
import { startChat } from './startChat';
import type { User } from './User';

const ENDS = { android: 'topRenderProcessGone', ios: 'topContentProcessDidTerminate' };

const findPage = ({ phone }: User) =>
  phone.screen.tree.views().find(({ name }) => name === 'RNCWebView')!;

/** What only one system does, or each in its own way. */
export default {
  async 'a link to a role disturbs nobody who is about to sign in'(user) {
    await user.type('E-mail', 'somebody@example.com');
    await user.open('discover-role/detail?templateId=6c756e61&from=web');
    await user.pause(1000);
    assert.equal(await user.reads('E-mail'), 'somebody@example.com');
    await user.type('E-mail', '');
  },

  async 'the key Back belongs to the screen in view'(user) {
    await signIn(user);
    await startChat(user);
    if (user.platform === 'ios') return;
    await user.press('More options');
    await user.press('Transfer');
    await user.find('Transfer to');
    await user.back();
    await user.gone('Transfer to');
    // The panel is still open, and the next press is for it.
    await user.find('Image');
    await user.back();
    await user.gone('Image');
    await user.find('Message...');
  },

  async 'the bar with Back and Home follows the theme that the user chose'(user) {
    if (user.platform === 'ios') return;
    await user.find('Noa');
    await user.open('setting/dark-mode');
    await user.press('Dark');
    assert.equal(user.phone.barSigns(), 'light');
    await user.press('Light');
    assert.equal(user.phone.barSigns(), 'dark');
  },

  async 'a web page comes again when the system has ended its process'(user) {
    await user.find('Noa');
    await user.open('webview?url=https%3A%2F%2Fexample.com');
    await user.pause(11_000);
    const page = findPage(user);
    user.phone.screen.tree.send(page, ENDS[user.platform]);
    await user.pause(300);
    assert.notEqual(findPage(user)?.tag, page.tag, 'The page stays white');
  },

  async 'a line that never answers is asked once'(user) {
    await user.find('Noa');
    const asked = user.phone.killLine();
    await user.open('more/bill');
    await user.find('Try again');
    const bills = asked.filter((address) => address.includes('bill'));
    assert.equal(bills.length, 1, `Its user waits for ${bills.length} minutes`);
    user.phone.planNextStart({ link: 'ombrin://setting/dark-mode' });
  },

  async 'a start by a link finds the network that is there'(user) {
    await user.find('Dark');
    await user.pause(1000);
    assert(!user.look(/^No connection/), 'The app does not check the session');
    user.phone.planNextStart({ link: 'ombrin://setting/dark-mode', isOffline: true });
  },

  async 'and says when there is none'(user) {
    await user.find(/^No connection/);
    user.phone.planNextStart({ damagedPage: 3 });
  },

  async 'a damaged key-value store costs only what was on the page'(user) {
    await user.find('Noa');
    user.phone.planNextStart({ damagedPage: 2 });
  },

  async 'at worst it costs a sign-in, and not the app'(user) {
    await user.find('E-mail');
  },
} satisfies Journey;

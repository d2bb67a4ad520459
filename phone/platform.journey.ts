import assert from 'node:assert/strict';
import type { JourneyTestsByTitle } from './journey';
import { signIn } from './signIn';
import { openFirstChat } from './openFirstChat';
import type { SimulatedUser } from './SimulatedUser';

const WEB_VIEW_CRASH_EVENTS = {
  android: 'topRenderProcessGone',
  ios: 'topContentProcessDidTerminate',
};

const findWebView = ({ phone }: SimulatedUser) =>
  phone.screen.tree.getVisibleViews().find(({ name }) => name === 'RNCWebView')!;

/** Behaviour that exists on one platform only, or differs between platforms. */
export default {
  async 'a link to a role does not interrupt the sign-in'(user) {
    await user.type('E-mail', 'somebody@example.com');
    await user.open('discover-role/detail?templateId=6c756e61&from=web');
    await user.pause(1000);
    assert.equal(await user.readField('E-mail'), 'somebody@example.com');
    await user.type('E-mail', '');
  },

  async "Android's Back key closes a modal first, then the panel below it"(user) {
    await signIn(user);
    await openFirstChat(user);
    if (user.platform === 'ios') return;
    await user.press('More options');
    await user.press('Transfer');
    await user.find('Transfer to');
    await user.back();
    await user.waitUntilGone('Transfer to');
    // The first Back press has closed only the dialog. The next Back press closes the panel.
    await user.find('Image');
    await user.back();
    await user.waitUntilGone('Image');
    await user.find('Message...');
  },

  async "Android's navigation bar follows the app's theme"(user) {
    if (user.platform === 'ios') return;
    await user.find('Noa');
    await user.open('setting/dark-mode');
    await user.press('Dark');
    assert.equal(user.phone.barIconStyle(), 'light');
    await user.press('Light');
    assert.equal(user.phone.barIconStyle(), 'dark');
  },

  async 'a web page reloads after the system has ended its process'(user) {
    await user.find('Noa');
    await user.open('webview?url=https%3A%2F%2Fexample.com');
    await user.pause(11_000);
    const page = findWebView(user);
    user.phone.screen.tree.sendEvent(page, WEB_VIEW_CRASH_EVENTS[user.platform]);
    await user.pause(300);
    assert.notEqual(findWebView(user)?.tag, page.tag, 'The web page was not reloaded');
  },

  async 'a request that times out is not repeated automatically'(user) {
    await user.find('Noa');
    const requestedUrls = user.phone.stopResponses();
    await user.open('more/bill');
    await user.find('Try again');
    const bills = requestedUrls.filter((address) => address.includes('bill'));
    assert.equal(bills.length, 1, 'number of requests for the bills');
    user.phone.planNextStart({ link: 'ombrin://setting/dark-mode' });
  },

  async 'the app detects the network when a link starts it'(user) {
    await user.find('Dark');
    await user.pause(1000);
    assert(!user.query(/^No connection/), 'The app reports that there is no network');
    user.phone.planNextStart({ link: 'ombrin://setting/dark-mode', isOffline: true });
  },

  async 'a start without a network shows a message'(user) {
    await user.find(/^No connection/);
    user.phone.planNextStart({ corruptPage: 3 });
  },

  async 'a corrupt page in the key-value store does not affect other data'(user) {
    await user.find('Noa');
    user.phone.planNextStart({ corruptPage: 2 });
  },

  async 'if the whole key-value store is corrupt, the user has to sign in again'(user) {
    await user.find('E-mail');
  },
} satisfies JourneyTestsByTitle;

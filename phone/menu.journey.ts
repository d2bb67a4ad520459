import { requestBackend } from './requestBackend';
import type { JourneyTestsByTitle } from './journey';
import { findRoleIdByName } from './screenRoutes';
import { signIn } from './signIn';
import { openFirstChat, sendMessage, waitForReply } from './openFirstChat';

export default {
  async 'a long press on a message opens its menu, which can quote and favorite the message'(user) {
    await signIn(user);
    await openFirstChat(user);
    await sendMessage(user, 'Hello, how are you?');
    await waitForReply(user);

    await user.longPress('Hello, how are you?');
    await user.press('Quote');
    await user.waitForKeyboard('Message...');

    await user.longPress('Hello, how are you?');
    await user.press('Favorites');
    await user.hideKeyboard();
    await user.back();
    await user.press('Me');
    await user.press('Favorites');
    await user.swipe('Hello, how are you?', -200);
    await user.press('Unfavorite');
    await user.find('Remove from favorites?');
    await user.press('Unfavorite');
    await user.waitUntilGone('Hello, how are you?');
    // Make the user a beta user, who may edit messages. This takes effect when the app restarts for
    // the next test.
    await requestBackend(user, '/testing/beta-user', { email: user.address });
  },
  async 'editing a message opens a sheet with its text and the keyboard'(user) {
    await user.press('Noa');
    await user.longPress('Hello, how are you?');
    await user.press('Edit');
    await user.type('Edit message', 'Hello, how was your day?');
    await user.press('Save');
    await user.find('Hello, how was your day?');

    // A link to another chat must close the sheet in which the user edits a message.
    await user.longPress('Hello, how was your day?');
    await user.press('Edit');
    await user.waitForKeyboard('Edit message');
    await user.open(`chat?id=${findRoleIdByName('Mika')}`);
    await user.find('Mika');
    await user.waitUntilGone('Edit message');
  },
} satisfies JourneyTestsByTitle;

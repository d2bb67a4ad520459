import { askBackend } from './askBackend';
import type { Journey } from './journey';
import { findRole } from './routes';
import { signIn } from './signIn';
import { hear, say, startChat } from './startChat';

export default {
  async 'a long press on a message opens its menu, which can quote and favorite the message'(user) {
    await signIn(user);
    await startChat(user);
    await say(user, 'Hello, how are you?');
    await hear(user);

    await user.hold('Hello, how are you?');
    await user.press('Quote');
    await user.writesIn('Message...');

    await user.hold('Hello, how are you?');
    await user.press('Favorites');
    await user.hideKeyboard();
    await user.back();
    await user.press('Me');
    await user.press('Favorites');
    await user.swipe('Hello, how are you?', -200);
    await user.press('Unfavorite');
    await user.find('Remove from favorites?');
    await user.press('Unfavorite');
    await user.gone('Hello, how are you?');
    // Beta users may edit messages. The setting takes effect at the next start.
    await askBackend(user, '/testing/beta-user', { email: user.address });
  },
  async 'editing a message opens a sheet with its text and the keyboard'(user) {
    await user.press('Noa');
    await user.hold('Hello, how are you?');
    await user.press('Edit');
    await user.type('Edit message', 'Hello, how was your day?');
    await user.press('Save');
    await user.find('Hello, how was your day?');

    // The sheet belongs to this chat, so a link to another chat must close it.
    await user.hold('Hello, how was your day?');
    await user.press('Edit');
    await user.writesIn('Edit message');
    await user.open(`chat?id=${findRole('Mika')}`);
    await user.find('Mika');
    await user.gone('Edit message');
  },
} satisfies Journey;

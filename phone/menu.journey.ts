import { askBackend } from './askBackend';
import type { Journey } from './journey';
import { findRole } from './routes';
import { signIn } from './signIn';
import { hear, say, startChat } from './startChat';

export default {
  async 'a long press opens the menu of a message, and its entries do what they say'(user) {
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
    // Who tries the app out may change what was said, from the next start on.
    await askBackend(user, '/testing/beta-user', { email: user.address });
  },
  async 'a changed message opens a sheet with its words and the keyboard'(user) {
    await user.press('Noa');
    await user.hold('Hello, how are you?');
    await user.press('Edit');
    await user.type('Edit message', 'Hello, how was your day?');
    await user.press('Save');
    await user.find('Hello, how was your day?');

    // It belongs to this chat, and not to the one that a link leads to.
    await user.hold('Hello, how was your day?');
    await user.press('Edit');
    await user.writesIn('Edit message');
    await user.open(`chat?id=${findRole('Mika')}`);
    await user.find('Mika');
    await user.gone('Edit message');
  },
} satisfies Journey;

import type { Journey } from './journey';
import { signIn } from './signIn';
import { hear, say, startChat } from './startChat';

export default {
  async 'a recalled message is shown after the user has confirmed the price'(user) {
    await signIn(user);
    await startChat(user);
    await say(user, 'Say something and take it back');
    await hear(user);
    await user.hideKeyboard();
    await user.press('take a peek');
    await user.press('Peek');
    await user.find('already peeked');
  },
} satisfies Journey;

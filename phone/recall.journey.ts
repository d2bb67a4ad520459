import type { JourneyTestsByTitle } from './journey';
import { signIn } from './signIn';
import { openFirstChat, sendMessage, waitForReply } from './openFirstChat';

export default {
  async 'a recalled message is shown after the user has confirmed the price'(user) {
    await signIn(user);
    await openFirstChat(user);
    await sendMessage(user, 'Say something and take it back');
    await waitForReply(user);
    await user.hideKeyboard();
    await user.press('take a peek');
    await user.press('Peek');
    await user.find('already peeked');
  },
} satisfies JourneyTestsByTitle;

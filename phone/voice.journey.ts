import type { Journey } from './journey';
import { signIn } from './signIn';
import { hear, say, startChat } from './startChat';

export default {
  async 'who lets go too early can speak all the same the next time'(user) {
    await signIn(user);
    await startChat(user);
    await user.press('Voice input');
    // Just as the microphone gets ready.
    await user.hold('Hold to talk', 440);
    await user.pause(300);
    await user.hold('Hold to talk', 2800);
    await user.find(/^Voice \d/);
    await hear(user);

    await user.press('Switch to text input');
    await say(user, 'Send me a voice message');
    await hear(user);
    await user.hideKeyboard();
    await user.press(/^Voice \d/);
    await user.hears();
    await user.back();
    await user.find('Moments');
    await user.hearsNothing();

    // The screen that is left there waits for the next chat.
    await user.press('Noa');
    await user.press('Voice input');
    await user.back();
    await user.press('Noa');
    await user.find('Hold to talk');
  },
} satisfies Journey;

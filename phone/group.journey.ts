import type { JourneyTestsByTitle } from './journey';
import { signIn } from './signIn';
import { sendMessage } from './openFirstChat';

export default {
  async 'a group of three roles replies'(user) {
    await signIn(user);
    await user.press('Messages');
    await user.press('Add a contact');
    await user.press('Create a group chat');
    await user.find('OK (0/5)');
    for (const name of ['Noa', 'Mika', 'Theo']) await user.press(name);
    await user.press('OK (3/5)');
    await user.find(/You invited Noa、Mika、Theo/);
    await sendMessage(user, 'Hello all');
    await user.find(/is typing/);
    await user.waitUntilGone(/is typing/);
  },
} satisfies JourneyTestsByTitle;

import type { Journey } from './journey';
import { signIn } from './signIn';
import { hear, startChat } from './startChat';

export default {
  async 'a photo from the album is sent and answered'(user) {
    await signIn(user);
    await startChat(user);
    await user.press('More options');
    await user.press('Image');
    await user.find('View image');
    await hear(user);
  },
} satisfies Journey;

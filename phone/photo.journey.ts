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
  async 'Android ends the app behind the album'(user) {
    if (user.platform === 'ios') return;
    await user.press('Messages');
    await user.press('Noa');
    await user.press('More options');
    user.phone.endAppBehindAlbum();
    await user.press('Image');
    await user.pause(300);
  },
  async 'and starts it anew for what was chosen, which is answered'(user) {
    if (user.platform === 'ios') return;
    await user.find('View image');
    await hear(user);
  },
} satisfies Journey;

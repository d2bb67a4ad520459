import assert from 'node:assert/strict';
import { cloud } from './device/album';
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
  async 'a photo that an iPhone has in the cloud is awaited, and sent once'(user) {
    if (user.platform === 'android') return;
    cloud.hasPhotos = true;
    await user.press('Messages');
    await user.press('Noa');
    await user.find('View image');
    const countImages = () =>
      user.phone.screen.tree
        .views()
        .filter(({ props }) => props.accessibilityLabel === 'View image').length;
    const before = countImages();
    await user.press('More options');
    await user.press('Image');
    await user.find('Loading...');
    await user.press('Image');
    await user.gone('Loading...');
    // As long as another one would take.
    await user.pause(5000);
    assert.equal(countImages(), before + 1, 'Images that were sent');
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

import assert from 'node:assert/strict';
import { cloud } from './device/album';
import type { Journey } from './journey';
import { signIn } from './signIn';
import { hear, startChat } from './startChat';

export default {
  async 'a photo from the album is sent and gets a reply'(user) {
    await signIn(user);
    await startChat(user);
    await user.press('More options');
    await user.press('Image');
    await user.find('View image');
    await hear(user);
  },
  async 'a photo that an iPhone first downloads from the cloud is sent once'(user) {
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
    // Long enough for a second image to arrive.
    await user.pause(5000);
    assert.equal(countImages(), before + 1, 'number of sent images');
  },
  async 'Android ends the app while the user chooses a photo'(user) {
    if (user.platform === 'ios') return;
    await user.press('Messages');
    await user.press('Noa');
    await user.press('More options');
    user.phone.endAppWhileAlbumIsOpen();
    await user.press('Image');
    await user.pause(300);
  },
  async 'after the restart, the chosen photo is sent and gets a reply'(user) {
    if (user.platform === 'ios') return;
    await user.find('View image');
    await hear(user);
  },
} satisfies Journey;

import assert from 'node:assert/strict';
import { simulatedCloudPhotoLibrary } from './device/album';
import type { JourneyTestsByTitle } from './journey';
import { signIn } from './signIn';
import { openFirstChat, waitForReply } from './openFirstChat';

export default {
  async 'a photo from the album is sent and gets a reply'(user) {
    await signIn(user);
    await openFirstChat(user);
    await user.press('More options');
    await user.press('Image');
    await user.find('View image');
    await waitForReply(user);
  },
  async 'a photo that an iPhone first downloads from the cloud is sent once'(user) {
    if (user.platform === 'android') return;
    simulatedCloudPhotoLibrary.hasPhotos = true;
    await user.press('Messages');
    await user.press('Noa');
    await user.find('View image');
    const countImages = () =>
      user.phone.screen.tree
        .getVisibleViews()
        .filter(({ props }) => props.accessibilityLabel === 'View image').length;
    const before = countImages();
    await user.press('More options');
    await user.press('Image');
    await user.find('Loading...');
    await user.press('Image');
    await user.waitUntilGone('Loading...');
    // Wait long enough to see whether the second press has also sent an image, which would be a
    // fault.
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
    await waitForReply(user);
  },
} satisfies JourneyTestsByTitle;

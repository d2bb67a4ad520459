import assert from 'node:assert/strict';
import type { JourneyTestsByTitle } from './journey';
import { findNoaRoleId } from './screenRoutes';
import { signIn } from './signIn';
import { openFirstChat, sendMessage, waitForReply } from './openFirstChat';

export default {
  async 'recording a voice message works after a press that was too short'(user) {
    await signIn(user);
    await openFirstChat(user);
    await user.press('Voice input');
    // Release the button after 440 milliseconds, while the microphone is still starting.
    await user.longPress('Hold to talk', 440);
    await user.pause(300);
    await user.longPress('Hold to talk', 2800);
    // Play a voice message, to check that the recording has not left the sound muted.
    await user.press(/^Voice \d/);
    await user.waitForSound();
    await waitForReply(user);

    await user.press('Switch to text input');
    await sendMessage(user, 'Send me a voice message');
    await waitForReply(user);
    await user.hideKeyboard();
    user.phone.audio.setHeadphones(true);
    await user.press(/^Voice \d/);
    await user.waitForSound();
    // After the headphones are disconnected, the loudspeaker must not play the rest of the message.
    user.phone.audio.setHeadphones(false);
    assert.equal(
      user.phone.audio.countPlayingSounds(),
      0,
      'The voice message keeps playing after the headphones were disconnected',
    );
    // The button ignores a second press within half a second.
    await user.pause(500);
    await user.press(/^Voice \d/);
    await user.waitForSound();
    await user.back();
    await user.find('Moments');
    await user.waitForSilence();

    // Open the same chat again. The app reuses its screen, which must still show the voice input.
    await user.press('Noa');
    await user.press('Voice input');
    await user.back();
    await user.press('Noa');
    await user.find('Hold to talk');
  },

  async 'only one voice sample plays at a time'(user) {
    await user.press('Noa');
    await user.open(`chat/voice?id=${findNoaRoleId()}`);
    for (const name of ['Lazy', 'Cool', 'Lively']) {
      await user.press(name);
      await user.waitForSound();
      assert.equal(user.phone.audio.countPlayingSounds(), 1);
    }
  },
} satisfies JourneyTestsByTitle;

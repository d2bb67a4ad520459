import assert from 'node:assert/strict';
import type { Journey } from './journey';
import { findNoa } from './routes';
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
    // What the recording leaves behind silences nothing.
    await user.press(/^Voice \d/);
    await user.hears();
    await hear(user);

    await user.press('Switch to text input');
    await say(user, 'Send me a voice message');
    await hear(user);
    await user.hideKeyboard();
    user.phone.audio.wearHeadphones(true);
    await user.press(/^Voice \d/);
    await user.hears();
    // Nobody else is to hear the rest.
    user.phone.audio.wearHeadphones(false);
    assert.equal(user.phone.audio.countSounding(), 0, 'A voice goes on aloud');
    // Two presses within half a second count as one.
    await user.pause(500);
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

  async 'voices to choose from are heard one at a time'(user) {
    await user.press('Noa');
    await user.open(`chat/voice?id=${findNoa()}`);
    for (const name of ['Lazy', 'Cool', 'Lively']) {
      await user.press(name);
      await user.hears();
      assert.equal(user.phone.audio.countSounding(), 1);
    }
  },
} satisfies Journey;

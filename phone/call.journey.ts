import assert from 'node:assert/strict';
import type { JourneyTestsByTitle } from './journey';
import { signIn } from './signIn';
import { openFirstChat } from './openFirstChat';

export default {
  async 'a voice call with a role'(user) {
    await signIn(user);
    await openFirstChat(user);
    await user.press('More options');
    await user.press('Voice call');
    // The button says "Cancel" until the role answers the call. The app must already turn the
    // screen off at the user's ear, to prevent accidental touches.
    await user.find('Cancel');
    assert(user.phone.audio.isScreenOffAtEar());
    await user.find('Hang up');
    await user.waitForSound();
    user.phone.audio.setHeadphones(true);
    await user.waitForMicrophone();
    user.phone.audio.setHeadphones(false);
    user.phone.audio.interrupt();
    await user.waitForMicrophone();
    // After six seconds, Android mutes the earpiece if the app has not set up the microphone for
    // calls. Wait that long, so that the simulated phone would report this fault.
    await user.pause(6000);
    await user.press('Speaker off');
    await user.find('Speaker on');
    assert(!user.phone.audio.isScreenOffAtEar());
    await user.press('Speaker on');
    await user.press('Hang up');
    await user.find('Message...');
    await user.waitForSilence();
    assert(!user.phone.audio.isScreenOffAtEar());
  },
} satisfies JourneyTestsByTitle;

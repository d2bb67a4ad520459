import assert from 'node:assert/strict';
import type { Journey } from './journey';
import { signIn } from './signIn';
import { startChat } from './startChat';

export default {
  async 'a role picks up, speaks, and the call ends'(user) {
    await signIn(user);
    await startChat(user);
    await user.press('More options');
    await user.press('Voice call');
    // The phone goes to the ear while it still rings.
    await user.find('Cancel');
    assert(user.phone.audio.isDarkAtEar());
    await user.find('Hang up');
    await user.hears();
    user.phone.audio.wearHeadphones(true);
    await user.isHeard();
    user.phone.audio.wearHeadphones(false);
    user.phone.audio.interrupt();
    await user.isHeard();
    // By then Android has looked whether this is still a call.
    await user.pause(6000);
    await user.press('Speaker off');
    await user.find('Speaker on');
    assert(!user.phone.audio.isDarkAtEar());
    await user.press('Speaker on');
    await user.press('Hang up');
    await user.find('Message...');
    await user.hearsNothing();
    assert(!user.phone.audio.isDarkAtEar());
  },
} satisfies Journey;

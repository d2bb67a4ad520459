import assert from 'node:assert/strict';
import { getCenter } from './device/SimulatedView';
import type { JourneyTestsByTitle } from './journey';
import { findNoaRoleId } from './screenRoutes';
import { signIn } from './signIn';
import { openFirstChat } from './openFirstChat';

export default {
  async 'a sheet opens, applies the choice and closes'(user) {
    await signIn(user);
    await openFirstChat(user);
    // "Basic" is the selected AI model. A press on its name opens the list of models.
    await user.press('Basic');
    await user.find('Choose a model');
    await user.press('Warm');
    await user.press('Confirm');
    await user.waitUntilGone('Choose a model');
    await user.find('Warm');
  },

  async 'the color slider can be dragged from both ends'(user) {
    await user.press('Messages');
    await user.open(`chat/chat-bubble?id=${findNoaRoleId()}`);
    await user.press('Custom bubbles');
    await user.press(/^Background, /);
    const scale = await user.find('Hue');
    await user.pause(500);
    const { screen, gestures } = user.phone;
    const { x, width } = screen.frameOf(scale);
    const { y } = getCenter(screen.frameOf(scale));
    for (const [from, by] of [[x, 80] as const, [x + width, -80] as const]) {
      const isFollowed = await gestures.draw(scale, { x: from, y }, { x: by, y: 0 });
      assert(isFollowed, `Android treats a swipe that begins at ${from} as Back`);
    }
  },
} satisfies JourneyTestsByTitle;

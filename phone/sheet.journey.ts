import assert from 'node:assert/strict';
import { centerOf } from './device/View';
import type { Journey } from './journey';
import { findNoa } from './routes';
import { signIn } from './signIn';
import { startChat } from './startChat';

export default {
  async 'a sheet opens, takes a choice, and goes'(user) {
    await signIn(user);
    await startChat(user);
    // The model that answers.
    await user.press('Basic');
    await user.find('Choose a model');
    await user.press('Warm');
    await user.press('Confirm');
    await user.gone('Choose a model');
    await user.find('Warm');
  },

  async 'a colour follows a finger from both ends of its scale'(user) {
    await user.press('Messages');
    await user.open(`chat/chat-bubble?id=${findNoa()}`);
    await user.press('Custom bubbles');
    await user.press(/^Background, /);
    const scale = await user.find('Hue');
    await user.pause(500);
    const { screen, gestures } = user.phone;
    const { x, width } = screen.frameOf(scale);
    const { y } = centerOf(screen.frameOf(scale));
    for (const [from, by] of [[x, 80] as const, [x + width, -80] as const]) {
      const isFollowed = await gestures.draw(scale, { x: from, y }, { x: by, y: 0 });
      assert(isFollowed, `The phone itself takes a finger at ${from}`);
    }
  },
} satisfies Journey;

import assert from 'node:assert/strict';
import { SCREEN_SIZE } from './device/SimulatedView';
import type { JourneyTestsByTitle } from './journey';
import { findNoaRoleId } from './screenRoutes';
import { signIn } from './signIn';
import { openFirstChat, sendMessage, waitForReply } from './openFirstChat';
import type { SimulatedUser } from './SimulatedUser';

/**
 * A message with long words, so that its lines break early. Its bubble must not be wider than these
 * lines.
 */
const LONG_MESSAGE = 'Extraordinarily unbelievable circumstances';

/**
 * Drags the message list down, and checks that this closes the keyboard. On an iPhone, the open
 * keyboard moves the list up, so the first messages may be out of view.
 */
async function dragListDown(user: SimulatedUser): Promise<void> {
  const { tree, frameOf, keyboard } = user.phone.screen;
  const list = tree.getVisibleViews().findLast(({ name }) => name.endsWith('ScrollView'))!;
  const size = frameOf(list);
  const contentOffset = { x: 0, y: -60 };
  tree.sendEvent(list, 'topScrollEndDrag', {
    contentOffset,
    contentSize: size,
    layoutMeasurement: size,
  });
  await user.pause(300);
  assert(!keyboard.isUp(), 'The keyboard stays open, so the first messages cannot be read');
}

export default {
  async 'a role replies to messages'(user) {
    await signIn(user);
    await openFirstChat(user);
    const { y } = user.phone.screen.frameOf(await user.find('Message...'));
    assert(y > SCREEN_SIZE.height * 0.8, 'The message field is not at the bottom');
    await sendMessage(user, 'Hello, how are you?');
    await waitForReply(user);
    if (user.platform === 'ios') await dragListDown(user);
    await sendMessage(user, 'You are **wonderful** tonight.');
    await user.find('You are wonderful tonight.');
    await waitForReply(user);
    await sendMessage(user, LONG_MESSAGE);
    const messageFrame = user.phone.screen.frameOf(await user.find(LONG_MESSAGE));
    const labelFrame = user.phone.screen.frameOf(await user.find(/^(Read|Unread)$/));
    const gap = messageFrame.x - labelFrame.x - labelFrame.width;
    assert(gap > 0 && gap < 36, `The label "Read" is ${gap} points away from its message`);
  },
  async 'messages are still there after a cold start'(user) {
    await user.press('Noa');
    await user.find('Hello, how are you?');
    await user.back();
    await user.find('Moments');
  },

  async 'gradients of bubbles use little memory on an iPhone'(user) {
    await user.press('Noa');
    await user.open(`chat/chat-bubble?id=${findNoaRoleId()}`);
    await user.press(/Deep Sea/);
    await user.press('Save');
    await user.find('Message...');
    const { tree, frameOf } = user.phone.screen;
    // An iPhone stores each gradient as a bitmap with the size of its view, so large gradients
    // waste memory.
    const sizes = tree
      .getVisibleViews()
      .filter(({ name }) => name.endsWith('LinearGradient'))
      .map((view) => frameOf(view).width * frameOf(view).height);
    assert(sizes.length > 1, 'No bubble has a gradient');
    assert(
      Math.max(...sizes) < (SCREEN_SIZE.width * SCREEN_SIZE.height) / 4,
      'A gradient covers more than a quarter of the screen',
    );
  },
} satisfies JourneyTestsByTitle;

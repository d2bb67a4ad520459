import assert from 'node:assert/strict';
import { SIZE } from './device/View';
import type { Journey } from './journey';
import { findNoa } from './routes';
import { signIn } from './signIn';
import { hear, say, startChat } from './startChat';
import type { User } from './User';

/** Its lines end long before the bubble has to. */
const LONG = 'Extraordinarily unbelievable circumstances';

/** The keyboard has lifted the first words out of reach, and makes way for who wants to read them. */
async function drawDown(user: User): Promise<void> {
  const { tree, frameOf, keyboard } = user.phone.screen;
  const list = tree.views().findLast(({ name }) => name.endsWith('ScrollView'))!;
  const size = frameOf(list);
  const contentOffset = { x: 0, y: -60 };
  tree.send(list, 'topScrollEndDrag', {
    contentOffset,
    contentSize: size,
    layoutMeasurement: size,
  });
  await user.pause(300);
  assert(!keyboard.isUp(), 'The first words of a short chat stay out of reach');
}

export default {
  async 'a role answers'(user) {
    await signIn(user);
    await startChat(user);
    const { y } = user.phone.screen.frameOf(await user.find('Message...'));
    assert(y > SIZE.height * 0.8, 'The composer is not at the foot of the chat');
    await say(user, 'Hello, how are you?');
    await hear(user);
    if (user.platform === 'ios') await drawDown(user);
    await say(user, 'You are **wonderful** tonight.');
    await user.find('You are wonderful tonight.');
    await hear(user);
    await say(user, LONG);
    const words = user.phone.screen.frameOf(await user.find(LONG));
    const read = user.phone.screen.frameOf(await user.find(/^(Read|Unread)$/));
    const gap = words.x - read.x - read.width;
    assert(gap > 0 && gap < 36, `"Read" stands ${gap} points away from its message`);
  },
  async 'after a cold start all is there again'(user) {
    await user.press('Noa');
    await user.find('Hello, how are you?');
    await user.back();
    await user.find('Moments');
  },

  async 'bubbles with a gradient fit into an iPhone'(user) {
    await user.press('Noa');
    await user.open(`chat/chat-bubble?id=${findNoa()}`);
    await user.press(/Deep Sea/);
    await user.press('Save');
    await user.find('Message...');
    const { tree, frameOf } = user.phone.screen;
    // It keeps each gradient as a picture of its size.
    const sizes = tree
      .views()
      .filter(({ name }) => name.endsWith('LinearGradient'))
      .map((view) => frameOf(view).width * frameOf(view).height);
    assert(sizes.length > 1, 'No bubble has a gradient');
    assert(
      Math.max(...sizes) < (SIZE.width * SIZE.height) / 4,
      'Each bubble keeps a large picture',
    );
  },
} satisfies Journey;

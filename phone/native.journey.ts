import assert from 'node:assert/strict';
import type { Journey } from './journey';
import { findNoa } from './routes';
import { signIn } from './signIn';
import { hear, say } from './startChat';
import type { User } from './User';

const CONTROLS = ['Stickers', 'Message...', 'Stickers', 'More options', 'Message...', 'Stickers'];

/** Presses an element and checks that others move straight to their new positions. */
async function pressAndWatch(user: User, pressed: string, watched: (string | RegExp)[]) {
  const { screen } = user.phone;
  const look = () => watched.map((name) => screen.frameOf(user.look(name)!).y);
  const places = [look()];
  let isMoving = true;
  const moved = user.press(pressed).then(() => user.pause(1000));
  void moved.finally(() => (isMoving = false));
  while (isMoving) {
    places.push(look());
    await user.pause(8);
  }
  await moved;
  watched.forEach((name, index) => {
    const way = places.map((place) => place[index]!);
    const [top, bottom] = [way[0]!, way.at(-1)!].sort((a, b) => a - b) as [number, number];
    const leap = Math.max(top - Math.min(...way), Math.max(...way) - bottom);
    assert(
      leap < 5,
      `After a press on "${pressed}", "${name}" overshoots by ${leap} points: ${way.join(' ')}`,
    );
  });
}

/** Behavior that depends on native code. */
export default {
  async 'the app works after a garbage collection'(user) {
    await signIn(user);
    await user.press('Messages');
    await user.find('Noa');
    await user.phone.collectGarbage();
    await user.press('Noa');
    await user.press('Close');
    await user.find('Message...');
  },

  async 'a voice message whose download failed can be retried'(user) {
    await user.press('Messages');
    await user.press('Noa');
    await say(user, 'Send me a voice message');
    user.phone.interruptDownloads(true);
    await hear(user);
    await user.find('Try again');
    user.phone.interruptDownloads(false);
    await user.hideKeyboard();
    await user.press('Try again');
    await user.press(/^Voice \d/);
    await user.hears();
  },

  async 'the keyboard does not cover the message field after a sheet was open'(user) {
    await user.press('Messages');
    await user.press('Noa');
    await user.press('Basic');
    await user.press('Warm');
    await user.press('Confirm');
    await user.gone('Choose a model');
    await user.press('Message...');
    await user.writesIn('Message...');
  },

  async 'switching between stickers and keyboard moves the chat smoothly'(user) {
    await user.press('Messages');
    await user.press('Noa');
    for (const control of CONTROLS) await pressAndWatch(user, control, ['Stickers', /^The fern/]);
  },

  async 'the same on iPhones with Liquid Glass'(user) {
    if (user.platform === 'android') return;
    Object.assign(expo.modules.ExpoGlassEffect!, { isLiquidGlassAvailable: true });
    await user.find('Noa');
    // The simulation cannot press the system's native tabs, so open the chat with a link.
    await user.open(`chat?id=${findNoa()}`);
    const { frameOf } = user.phone.screen;
    const [model, field] = [
      frameOf(await user.find('Warm')),
      frameOf(await user.find('Message...')),
    ];
    assert(model.y + model.height < field.y, 'The name of the model overlaps the message field');
    for (const control of CONTROLS) await pressAndWatch(user, control, ['Stickers', /^The fern/]);
  },

  async 'the voice message of a gift plays once'(user) {
    await user.press('Messages');
    await user.find('Noa');
    const id = findNoa();
    await user.open(`gift-shop?contactId=${id}&id=${id}`);
    await user.press('Beam of Love');
    await user.press('Buy now');
    await user.find('Gift message');
    await user.press('Buy now');
    await user.press('Confirm');
    await user.pause(11_500);
    await user.open(`gift-shop/cabinet?contactId=${id}`);
    await user.press(/^(Voice|Heart voice|Play|Listen).*/);
    await user.hears();
    await user.pause(2000);
    await user.hearsNothing();
  },
} satisfies Journey;

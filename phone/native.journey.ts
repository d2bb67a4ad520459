import assert from 'node:assert/strict';
import type { Journey } from './journey';
import { findNoa } from './routes';
import { signIn } from './signIn';
import { hear, say } from './startChat';
import type { User } from './User';

/** Presses a thing, and watches it move up or down until all stands still. Answers its places. */
async function pressAndWatch(user: User, pressed: string, watched: string): Promise<number[]> {
  const places = [user.phone.screen.frameOf(await user.find(watched)).y];
  let isMoving = true;
  const moved = user.press(pressed).then(() => user.pause(1000));
  void moved.finally(() => (isMoving = false));
  while (isMoving) {
    const view = user.look(watched);
    if (view) places.push(user.phone.screen.frameOf(view).y);
    await user.pause(8);
  }
  await moved;
  return places;
}

/** What happens beneath JavaScript. */
export default {
  async 'the app outlives a collection of garbage'(user) {
    await signIn(user);
    await user.press('Messages');
    await user.find('Noa');
    await user.phone.collectGarbage();
    await user.press('Noa');
    await user.press('Close');
    await user.find('Message...');
  },

  async 'a voice message whose line broke sounds once the line is back'(user) {
    await user.press('Messages');
    await user.press('Noa');
    await say(user, 'Send me a voice message');
    user.phone.breakLine(true);
    await hear(user);
    await user.find('Try again');
    user.phone.breakLine(false);
    await user.hideKeyboard();
    await user.press('Try again');
    await user.press(/^Voice \d/);
    await user.hears();
  },

  async 'the keyboard moves a chat once, also after a sheet'(user) {
    await user.press('Messages');
    await user.press('Noa');
    await user.press('Basic');
    await user.press('Warm');
    await user.press('Confirm');
    await user.gone('Choose a model');
    await user.press('Message...');
    await user.writesIn('Message...');
  },

  async 'the composer keeps its place while stickers and keyboard follow each other'(user) {
    await user.press('Messages');
    await user.press('Noa');
    await user.press('Message...');
    await user.writesIn('Message...');
    await user.pause(1000);
    for (const next of ['Stickers', 'Message...', 'Stickers']) {
      const places = await pressAndWatch(user, next, 'Stickers');
      const [top, bottom] = [places[0]!, places.at(-1)!].sort((a, b) => a - b) as [number, number];
      const leap = Math.max(top - Math.min(...places), Math.max(...places) - bottom);
      assert(leap < 5, `${next}: it leaps ${leap} points on its way: ${places.join(' ')}`);
    }
  },

  async 'a gift speaks once'(user) {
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

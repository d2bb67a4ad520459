import type { Journey } from './journey';
import { findNoa } from './routes';
import { signIn } from './signIn';
import { hear, say } from './startChat';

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

import type { Journey } from './journey';
import { findNoa } from './routes';
import { signIn } from './signIn';

/** What lies above a card or a button lets the finger through, on Android too. */
export default {
  async 'a moment opens where its words are'(user) {
    await signIn(user);
    await user.press(/^Moments/);
    await user.press('Post');
    const words = `${'The fern on my desk has a new leaf. '.repeat(6)}It is still rolled up.`;
    await user.type('Share your thoughts...', words);
    await user.press('Post');
    await user.gone('Share your thoughts...');
    await user.press(/^Robin The fern/);
    await user.find('Back');
  },

  async 'the newest gift of the cart can be taken out'(user) {
    await user.press('Messages');
    await user.find('Noa');
    const id = findNoa();
    await user.open(`gift-shop?contactId=${id}&id=${id}`);
    await user.press('Add to Cart Beam of Love');
    await user.press('Cart 1');
    await user.press('Delete Beam of Love');
    await user.gone('Delete Beam of Love');
  },
} satisfies Journey;

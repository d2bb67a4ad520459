import type { JourneyTestsByTitle } from './journey';
import { findNoaRoleId } from './screenRoutes';
import { signIn } from './signIn';

/**
 * These tests check that a press reaches a card or button even if another view is drawn above it.
 * On Android, only some kinds of views let touches through.
 */
export default {
  async 'a press on the text of a moment opens it'(user) {
    await signIn(user);
    await user.press(/^Moments/);
    await user.press('Post');
    const words = `${'The fern on my desk has a new leaf. '.repeat(6)}It is still rolled up.`;
    await user.type('Share your thoughts...', words);
    await user.press('Post');
    await user.waitUntilGone('Share your thoughts...');
    await user.press(/^Robin The fern/);
    await user.find('Back');
  },

  async 'the latest gift can be removed from the cart'(user) {
    await user.press('Messages');
    await user.find('Noa');
    const id = findNoaRoleId();
    await user.open(`gift-shop?contactId=${id}&id=${id}`);
    await user.press('Add to Cart Beam of Love');
    await user.press('Cart 1');
    await user.press('Delete Beam of Love');
    await user.waitUntilGone('Delete Beam of Love');
  },
} satisfies JourneyTestsByTitle;

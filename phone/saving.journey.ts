import type { JourneyTestsByTitle } from './journey';
import { signIn } from './signIn';

export default {
  async 'saving quickly leaves no modal open'(user) {
    await signIn(user);
    await user.press('Messages');
    await user.find('Noa');
    await user.open('more/preference');
    await user.press('Save');
    await user.find('Noa');
    await user.pause(500);
  },
} satisfies JourneyTestsByTitle;

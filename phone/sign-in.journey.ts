import { signIn } from './signIn';
import type { JourneyTestsByTitle } from './journey';

export default {
  async 'a new user signs in and sees the first role'(user) {
    await signIn(user);
    await user.press('Messages');
    await user.find('Noa');
  },
} satisfies JourneyTestsByTitle;

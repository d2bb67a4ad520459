import type { Journey } from './journey';
import { signIn } from './signIn';

export default {
  async 'a field in a dialog has the keyboard at once'(user) {
    await signIn(user);
    await user.press('Me');
    await user.press(/^Status/);
    await user.writesIn('Status');
  },
} satisfies Journey;

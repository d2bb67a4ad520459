import type { Journey } from './journey';
import { signIn } from './signIn';
import { startChat } from './startChat';

export default {
  async 'a sheet opens, takes a choice, and goes'(user) {
    await signIn(user);
    await startChat(user);
    // The model that answers.
    await user.press('Basic');
    await user.find('Choose a model');
    await user.press('Warm');
    await user.press('Confirm');
    await user.gone('Choose a model');
    await user.find('Warm');
  },
} satisfies Journey;

import type { Journey } from './journey';
import { findNoa, routes, withRole } from './routes';
import { signIn } from './signIn';

export default {
  async 'every screen opens without an error'(user) {
    await signIn(user);
    await user.press('Messages');
    await user.find('Noa');
    const id = findNoa();
    for (const route of routes) await user.open(withRole(route, id));
  },
} satisfies Journey;

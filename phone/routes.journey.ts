import assert from 'node:assert/strict';
import { findUnreached, findUnsaid } from './device/screenReaders';
import type { Journey } from './journey';
import { findNoa, routes, withRole } from './routes';
import { signIn } from './signIn';

export default {
  async 'every screen opens without an error, and screen readers reach all of it'(user) {
    await signIn(user);
    await user.press('Messages');
    await user.find('Noa');
    const id = findNoa();
    const unreached = new Set<string>();
    for (const route of routes) {
      await user.open(withRole(route, id));
      const find = user.platform === 'ios' ? findUnreached : findUnsaid;
      find(user.phone.screen.tree).forEach((one) => unreached.add(one));
    }
    assert.deepEqual([...unreached], []);
  },
} satisfies Journey;

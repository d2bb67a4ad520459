import assert from 'node:assert/strict';
import { findUnreached } from './device/voiceOver';
import type { Journey } from './journey';
import { findNoa, routes, withRole } from './routes';
import { signIn } from './signIn';

export default {
  async 'every screen opens without an error, and VoiceOver reaches all that can be pressed'(user) {
    await signIn(user);
    await user.press('Messages');
    await user.find('Noa');
    const id = findNoa();
    const unreached = new Set<string>();
    for (const route of routes) {
      await user.open(withRole(route, id));
      if (user.platform === 'ios') {
        findUnreached(user.phone.screen.tree).forEach((one) => unreached.add(one));
      }
    }
    assert.deepEqual([...unreached], []);
  },
} satisfies Journey;

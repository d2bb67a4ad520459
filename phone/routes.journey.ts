import assert from 'node:assert/strict';
import { findUnreached, findUnsaid } from './device/screenReaders';
import type { Journey } from './journey';
import { pressWhileBusy } from './pressWhileBusy';
import { findNoa, routes, withRole } from './routes';
import { signIn } from './signIn';

export default {
  async 'every screen opens without errors and is accessible to screen readers'(user) {
    await signIn(user);
    // The unread badge is there before the list of chats has been opened.
    await user.find(/^\d+$/);
    await user.press('Messages');
    await user.find('Noa');
    const id = findNoa();
    const unreached = new Set<string>();
    for (const route of routes) {
      await user.open(withRole(route, id));
      const find = user.platform === 'ios' ? findUnreached : findUnsaid;
      find(user.phone.screen.tree).forEach((element) => unreached.add(element));
    }
    assert.deepEqual([...unreached], []);
  },

  async 'two quick presses open one screen, even on a busy phone'(user) {
    await user.press('Discover');
    await user.find('Iris');
    for (const second of ['Iris', 'Ada Ferro']) {
      await user.pause(500);
      await pressWhileBusy(user, 'Iris', second);
      await user.find('Introduction');
      await user.back();
      await user.gone('Introduction');
    }
  },
} satisfies Journey;

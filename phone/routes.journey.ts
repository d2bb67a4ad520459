import assert from 'node:assert/strict';
import { findElementsThatVoiceOverSkips, findTextsThatTalkBackSkips } from './device/screenReaders';
import type { JourneyTestsByTitle } from './journey';
import { pressInQuickSuccession } from './pressInQuickSuccession';
import { addRoleIdToRoute, findNoaRoleId, screenRoutes } from './screenRoutes';
import { signIn } from './signIn';

export default {
  async 'every screen opens without errors and is accessible to screen readers'(user) {
    await signIn(user);
    // The number of unread messages must be visible even before the user opens the list of chats.
    await user.find(/^\d+$/);
    await user.press('Messages');
    await user.find('Noa');
    const id = findNoaRoleId();
    const unreadableElements = new Set<string>();
    for (const route of screenRoutes) {
      await user.open(addRoleIdToRoute(route, id));
      const findProblems =
        user.platform === 'ios' ? findElementsThatVoiceOverSkips : findTextsThatTalkBackSkips;
      findProblems(user.phone.screen.tree).forEach((element) => unreadableElements.add(element));
    }
    assert.deepEqual([...unreadableElements], []);
  },

  async 'two quick presses open one screen, even on a busy phone'(user) {
    await user.press('Discover');
    await user.find('Iris');
    for (const second of ['Iris', 'Ada Ferro']) {
      await user.pause(500);
      await pressInQuickSuccession(user, 'Iris', second);
      await user.find('Introduction');
      await user.back();
      await user.waitUntilGone('Introduction');
    }
  },
} satisfies JourneyTestsByTitle;

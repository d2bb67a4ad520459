import assert from 'node:assert/strict';
import { requestBackend } from './requestBackend';
import type { JourneyTestsByTitle } from './journey';
import { addRoleIdToRoute, findNoaRoleId } from './screenRoutes';
import { signIn } from './signIn';

export default {
  async 'the field in a modal gets the keyboard immediately'(user) {
    await signIn(user);
    await user.press('Me');
    await user.press(/^Status/);
    await user.waitForKeyboard('Status');
  },

  async 'the welcome modal of a community waits until other modals have closed'(user) {
    await user.find('Noa');
    await requestBackend(user, '/testing/faults', { path: '/v1/ai-community/*', delay: 4000 });
    await user.open(addRoleIdToRoute('community', findNoaRoleId()));
    await user.press('Refresh posts');
    await user.find('About AI in the community');
    await user.pause(6000);
    const welcome = /^Welcome to the community/;
    assert(!user.query(welcome), 'The welcome modal covers the notice');
    await user.press('Cancel');
    await user.find(welcome);
  },
} satisfies JourneyTestsByTitle;

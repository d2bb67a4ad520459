import assert from 'node:assert/strict';
import { SIZE } from './device/View';
import type { Journey } from './journey';
import { signIn } from './signIn';
import { hear, say, startChat } from './startChat';

export default {
  async 'a role answers'(user) {
    await signIn(user);
    await startChat(user);
    const { y } = user.phone.screen.frameOf(await user.find('Message...'));
    assert(y > SIZE.height * 0.8, 'The composer is not at the foot of the chat');
    await say(user, 'Hello, how are you?');
    await hear(user);
  },
  async 'after a cold start all is there again'(user) {
    await user.press('Noa');
    await user.find('Hello, how are you?');
    await user.back();
    await user.find('Moments');
  },
} satisfies Journey;

import { MessageRepository } from '../../messages/MessageRepository';
import { signInTestUser } from '../testing';
import { updateLastClearingTime } from './lastClearingTime';

jest.mock('@/platform/toast', () => ({}));

it.each([
  ['has cleared the chat for the first time', undefined, 3, 3],
  ['has cleared the chat on another device', 5, 7, 7],
  ['has cleared the chat during the request', 5, 3, 5],
  ['has cleared the chat, which the server does not know', 5, 0, 5],
])('finds the last clearing time if the user %s', async (_, stored, serverTime, expected) => {
  await signInTestUser();
  await MessageRepository.updateSyncMeta('chat', { clearMessagesTs: stored });
  expect(await updateLastClearingTime('chat', serverTime)).toBe(expected);
  expect((await MessageRepository.getSyncMeta('chat')).clearMessagesTs).toBe(expected);
});

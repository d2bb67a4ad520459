import type { LocalMessage } from '@/model';
import { mediaInWorkIds, normalizeInterruptedImageUploads } from '../pipeline/interruptedUploads';
import { derivePendingMessagesFromChat, shouldReconcilePendingMessages } from './pendingMessages';

let time = 0;
const message = (role: LocalMessage['role'], action: object): LocalMessage => {
  const createdAt = ++time;
  return { id: `m${createdAt}`, role, content: JSON.stringify(action), createdAt };
};
const userTexts = (count: number) =>
  Array.from({ length: count }, () => message('user', { type: 'text', content: 'hi' }));

it('gives a transfer up once the user has written thirty-one messages', () => {
  const transfer = message('assistant', { type: 'transfer', amount: 100, status: 'pending' });
  const pendingAfter = (count: number) =>
    derivePendingMessagesFromChat(userTexts(count), [transfer]).pendingTransferMessages;
  expect(pendingAfter(30)).toEqual([transfer]);
  expect(pendingAfter(31)).toEqual([]);
});

it("notices that the role's record lags behind its chat", () => {
  const packet = message('assistant', { type: 'red_packet', status: 'issued' });
  const role = { id: 'r', name: 'R', pendingRedPacketMessages: [packet] };
  expect(shouldReconcilePendingMessages(role, [packet])).toBe(false);
  const claimed = { ...packet, content: packet.content.replace('issued', 'claimed') };
  expect(shouldReconcilePendingMessages(role, [claimed])).toBe(true);
});

it('lets the user send again what was cut off with the app, not what is still under way', () => {
  const media = (type: string) => message('user', { type, status: 'recognizing', url: 'a' });
  const [image, recording, current] = [
    media('user_image'),
    media('user_voice'),
    media('user_voice'),
  ];
  mediaInWorkIds.add(current.id);
  const { updatedMessages, hasUnfinishedUpload } = normalizeInterruptedImageUploads([
    image,
    recording,
    current,
    ...userTexts(1),
  ]);
  expect(hasUnfinishedUpload).toBe(true);
  expect(updatedMessages.map(({ content }) => JSON.parse(content).status)).toEqual([
    'failed',
    'failed',
    'recognizing',
    undefined,
  ]);
});

it('leaves a picture to the device that has just sent it', () => {
  const show = (imageUri: string, age: number) => {
    const content = { type: 'user_image', status: 'recognizing', qiniuUrl: 'key', imageUri };
    const picture = { ...message('user', content), createdAt: Date.now() - age };
    const [shown] = normalizeInterruptedImageUploads([picture]).updatedMessages;
    return JSON.parse(shown!.content).status;
  };
  expect(show('key', 5_000)).toBeUndefined();
  expect(show('key', 70_000)).toBe('failed');
  // This device was restarted meanwhile.
  expect(show('file:a', 5_000)).toBe('failed');
});

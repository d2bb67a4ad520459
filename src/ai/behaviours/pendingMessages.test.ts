import type { LocalMessage } from '@/model';
import { normalizeInterruptedImageUploads } from './interruptedUploads';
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

it('lets the user send an image again whose upload was cut off', () => {
  const image = message('user', { type: 'user_image', status: 'recognizing', imageUri: 'a.jpg' });
  const others = [message('user', { type: 'user_voice', status: 'uploading' }), ...userTexts(1)];
  const { updatedMessages, hasUnfinishedUpload } = normalizeInterruptedImageUploads([
    image,
    ...others,
  ]);
  expect(hasUnfinishedUpload).toBe(true);
  expect(JSON.parse(updatedMessages[0]!.content)).toMatchObject({
    status: 'failed',
    imageUri: 'a.jpg',
  });
  expect(updatedMessages.slice(1)).toEqual(others);
});

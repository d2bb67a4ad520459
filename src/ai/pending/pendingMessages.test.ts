import type { LocalMessage } from '@/model';
import {
  messageIdsWithRunningUpload,
  normalizeInterruptedImageUploads,
} from '../pipeline/interruptedUploads';
import { derivePendingMessagesFromChat, shouldReconcilePendingMessages } from './pendingMessages';

let time = 0;
const message = (role: LocalMessage['role'], action: object): LocalMessage => {
  const createdAt = ++time;
  return { id: `m${createdAt}`, role, content: JSON.stringify(action), createdAt };
};
const userTexts = (count: number) =>
  Array.from({ length: count }, () => message('user', { type: 'text', content: 'hi' }));

it('a transfer is no longer pending after thirty-one messages of the user', () => {
  const transfer = message('assistant', { type: 'transfer', amount: 100, status: 'pending' });
  const pendingAfter = (count: number) =>
    derivePendingMessagesFromChat(userTexts(count), [transfer]).pendingTransferMessages;
  expect(pendingAfter(30)).toEqual([transfer]);
  expect(pendingAfter(31)).toEqual([]);
});

it("detects that the pending messages in the role's record are outdated", () => {
  const packet = message('assistant', { type: 'red_packet', status: 'issued' });
  const role = { id: 'r', name: 'R', pendingRedPacketMessages: [packet] };
  expect(shouldReconcilePendingMessages(role, [packet])).toBe(false);
  const claimed = { ...packet, content: packet.content.replace('issued', 'claimed') };
  expect(shouldReconcilePendingMessages(role, [claimed])).toBe(true);
});

it('marks interrupted uploads as failed, but not uploads in progress', () => {
  const media = (type: string) => message('user', { type, status: 'recognizing', url: 'a' });
  const [image, recording, current] = [
    media('user_image'),
    media('user_voice'),
    media('user_voice'),
  ];
  messageIdsWithRunningUpload.add(current.id);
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

it('does not mark an image as failed while another device may be uploading it', () => {
  const show = (imageUri: string, age: number) => {
    const content = { type: 'user_image', status: 'recognizing', qiniuUrl: 'key', imageUri };
    const picture = { ...message('user', content), createdAt: Date.now() - age };
    const [shown] = normalizeInterruptedImageUploads([picture]).updatedMessages;
    return JSON.parse(shown!.content).status;
  };
  expect(show('key', 5_000)).toBeUndefined();
  expect(show('key', 70_000)).toBe('failed');
  // The image has a local path, so this device was uploading it. The upload does not continue after
  // a restart.
  expect(show('file:a', 5_000)).toBe('failed');
});

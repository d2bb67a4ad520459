import { MessageRepository } from '@/store';
import { createTestDatabase } from '@/store/db/testing';
import { OfflineQueue } from '@/store/sync';
import {
  assignIdsToReplyMessages,
  deriveReplyMessageId,
  hasThisDeviceReceivedReply,
} from './replyMessageIds';

const UUID = /^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/;

it('gives the messages of a reply the same ids each time it is fetched', () => {
  const actions = ['change_status', 'text', 'sticker'].map((type) => ({ type }));
  const [status, ...messages] = assignIdsToReplyMessages(actions, 'job').map(
    ({ messageId }) => messageId,
  );
  expect(messages).toEqual([deriveReplyMessageId('job', 0), deriveReplyMessageId('job', 1)]);
  const all = [
    status!,
    ...messages,
    deriveReplyMessageId('job 1', 0),
    deriveReplyMessageId('job', 10),
  ];
  expect(new Set(all).size).toBe(5);
  for (const id of all.slice(1)) expect(id).toMatch(UUID);
});

it('recognizes a reply that is stored, deleted, or in the offline queue', async () => {
  await createTestDatabase();
  const message = (source: string) =>
    ({
      id: deriveReplyMessageId(source, 0),
      role: 'assistant',
      content: 'hi',
      createdAt: 1,
    }) as const;
  await MessageRepository.insertBatch('chat', [message('stored'), message('deleted')]);
  await MessageRepository.deleteByIds([deriveReplyMessageId('deleted', 0)]);
  const waiting = message('waiting');
  const payload = { messageId: waiting.id, message: waiting };
  OfflineQueue.enqueue({ type: 'send', chatId: 'chat', payload, isOnlyCopy: true });

  const sources = ['stored', 'deleted', 'waiting', 'new'];
  expect(await Promise.all(sources.map(hasThisDeviceReceivedReply))).toEqual([
    true,
    true,
    true,
    false,
  ]);
});

import { MessageRepository } from '@/store';
import { startFreshDatabase } from '@/store/db/testing';
import { OfflineQueue } from '@/store/sync';
import { createAnswerId, isAnswerKnown, withMessageIds } from './answerIds';

const UUID = /^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/;

it('gives the messages of an answer the same ids each time it is fetched', () => {
  const actions = ['change_status', 'text', 'sticker'].map((type) => ({ type }));
  const [status, ...messages] = withMessageIds(actions, 'job').map(({ messageId }) => messageId);
  expect(messages).toEqual([createAnswerId('job', 0), createAnswerId('job', 1)]);
  const all = [status!, ...messages, createAnswerId('job 1', 0), createAnswerId('job', 10)];
  expect(new Set(all).size).toBe(5);
  for (const id of all.slice(1)) expect(id).toMatch(UUID);
});

it('knows an answer that is stored, deleted, or waits for the database', async () => {
  await startFreshDatabase();
  const message = (source: string) =>
    ({ id: createAnswerId(source, 0), role: 'assistant', content: 'hi', createdAt: 1 }) as const;
  await MessageRepository.insertBatch('chat', [message('stored'), message('deleted')]);
  await MessageRepository.deleteByIds([createAnswerId('deleted', 0)]);
  const waiting = message('waiting');
  const payload = { messageId: waiting.id, message: waiting };
  OfflineQueue.enqueue({ type: 'send', chatId: 'chat', payload, isOnlyCopy: true });

  const sources = ['stored', 'deleted', 'waiting', 'new'];
  expect(await Promise.all(sources.map(isAnswerKnown))).toEqual([true, true, true, false]);
});

import { getActiveChatReplies } from '@/ai/pipeline/run/ChatReplyManager';
import { abortAllRunningTasksOfChat } from '@/core/events';
import { setContacts } from '@/core/state';
import type { LocalMessage } from '@/model';
import { mockApi } from '@/session/testing';
import { createTestDatabase } from '@/store/db/testing';
import { ChatController } from '../../session/ChatController';
import { fetchPendingReply } from '../../session/replies/fetchPendingReply';
import { recordPendingReply } from '../../session/replies/pendingReplies';
import { getDueReplies } from '../../session/replies/replyAttempts';
import { stopRepliesAndClearOpenScreens } from './stopRepliesAndClearOpenScreens';
import { reopenChat } from './reopenChat';
import { deleteChatHistoryEverywhere } from './deleteChatHistoryEverywhere';

jest.mock('expo-router', () => ({ router: {} }));

const question: LocalMessage = { id: 'question', role: 'user', content: 'Rain?', createdAt: 1 };

test('clearing an open chat also removes its messages on screen, and stops its replies', async () => {
  const chat = new ChatController('chat');
  chat.open();
  chat.setMessages([question]);
  setContacts(() => [{ id: 'chat', name: 'Mika' }]);
  let answer!: (text: string) => void;
  const response = new Promise<string>((resolve) => (answer = resolve));
  const reply = getActiveChatReplies('chat').run((attempt) => attempt.rejectIfCancelled(response));

  stopRepliesAndClearOpenScreens('chat');
  expect(chat.getView().messages).toEqual([]);
  expect(chat.deletedIds).toContain('question');
  answer('Yes');
  await expect(reply).rejects.toThrow('cancelled');
  chat.close();
});

test('orders no reply if the chat is cleared just before the order', async () => {
  recordPendingReply('busy', [question]);
  const [owedReply] = getDueReplies('busy', [question]);
  const generate = jest.fn();
  const fetching = fetchPendingReply(new ChatController('busy'), generate, owedReply!);
  abortAllRunningTasksOfChat('busy');
  await fetching;
  expect(generate).not.toHaveBeenCalled();
});

test.each([
  ['is not requested any more', { body: { clearMessagesTs: 7 } }, 'cleared', 0],
  ['still arrives if the server cannot clear the chat', { status: 503 }, 'failed', 1],
])('the pending reply of a cleared chat %s', async (_, answer, expectedResult, owedCount) => {
  await createTestDatabase();
  setContacts(() => [{ id: 'chat', name: 'Mika', cid: 'cid' }]);
  mockApi({ 'POST /v1/chat/conversations/manage/clear': answer });
  recordPendingReply('chat', [question]);
  const result = deleteChatHistoryEverywhere('chat').then(
    () => 'cleared',
    () => 'failed',
  );
  expect(await result).toBe(expectedResult);
  expect(getDueReplies('chat', [question])).toHaveLength(owedCount);
});

test.each([
  ['(tabs) chat/index:mika chat/setting', '(tabs) chat/index:mika'],
  ['(tabs) chat/index:theo chat/index:mika chat/setting', '(tabs) chat/index:theo chat/index:mika'],
  ['(tabs) chat/setting', '(tabs) chat/index:mika'],
])('replaces the screens %j by %j', (before, after) => {
  const routes = before.split(' ').map((text, key) => {
    const [name, id] = text.split(':');
    return { key: String(key), name, params: { id } };
  });
  const reset = jest.fn();
  const state = { routes, index: routes.length - 1 };
  reopenChat({ getState: () => state, reset } as never, 'mika');

  const next = reset.mock.lastCall[0] as typeof state;
  const names = next.routes.map(({ name, params }) => [name, params.id].filter(Boolean).join(':'));
  expect(names.join(' ')).toBe(after);
  expect(next.index).toBe(names.length - 1);
  // The new route must have no key, so that the navigator creates one. With the old key, the screen
  // would keep its old state.
  expect(next.routes.at(-1)?.key).toBeUndefined();
});

import { getChatReplies } from '@/ai/pipeline/run/ChatReplies';
import type { LocalMessage } from '@/model';
import { OpenChat } from '../../session/OpenChat';
import { claimOwedReplies, recordOwedReply } from '../../session/replies/owedReplies';
import { clearOpenChat } from './clearOpenChat';
import { reopenChat } from './reopenChat';

jest.mock('expo-router', () => ({ router: {} }));

const question: LocalMessage = { id: 'question', role: 'user', content: 'Rain?', createdAt: 1 };

test('clearing an open chat also removes its messages on screen and their pending replies', () => {
  const chat = new OpenChat('chat');
  chat.open();
  chat.setMessages([question]);
  recordOwedReply('chat', [question]);
  const replies = getChatReplies('chat');
  const runs = [
    { id: 'answer', questionId: 'question', triggerId: 'question' },
    { id: 'reaction to an event', questionId: 'question' },
    { id: 'just begun' },
  ];
  runs.forEach((run) => replies.start(run));

  clearOpenChat('chat');
  expect(chat.getView().messages).toEqual([]);
  expect(chat.deletedIds).toContain('question');
  expect(runs.map((run) => replies.isStopped(run))).toEqual([true, true, true]);
  expect(claimOwedReplies('chat', [question])).toEqual([]);
  chat.close();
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

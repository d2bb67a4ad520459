import type { LocalMessage } from '@/model';
import { BASE_DELAY_MS } from '../delivery/chatConstants';
import { addContact, createUserMessage, FakeChatScreen } from '../testing';
import { getActiveChatReplies } from './ChatReplyManager';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/** Opens a chat. The returned function displays a reply with the given texts. */
function openChat(show: (message: LocalMessage) => void) {
  const { id } = addContact();
  const screen = new FakeChatScreen(id);
  const chat = getActiveChatReplies(id);
  const display = (questionId: string, ...texts: string[]) =>
    chat.run(async (attempt) => {
      chat.setQuestion(attempt, { id: questionId, isCancelledByRecall: true });
      chat.hide(attempt, texts.map(createUserMessage));
      chat.display(attempt, show);
    });
  return { chat, display, screen };
}

test('a reply ends after its last message, even if the message cannot be shown', async () => {
  const { display, screen } = openChat(() => {
    throw new Error('broken screen');
  });
  await display('question', 'Hi');
  expect(screen.status).toBe('streaming');
  expect(() => jest.runAllTimers()).toThrow('broken screen');
  expect(screen.status).toBe('streamed');
});

test('a reply does not wait for the messages of a stopped reply', async () => {
  const shown: string[] = [];
  const { chat, display } = openChat(({ content }) => shown.push(JSON.parse(content).content));
  await display('first', 'Hi', 'there');
  await display('recalled', 'How', 'are', 'you?');
  chat.deleteRepliesTo('recalled', []);
  const start = performance.now();
  await display('last', 'Hello');
  jest.runAllTimers();
  expect(shown).toEqual(['Hi', 'there', 'Hello']);
  expect(performance.now() - start).toBe(2 * BASE_DELAY_MS);
});

/*
 * Builds complete requests from one short chat and checks what the model would receive. The first
 * test covers the order and text of the messages, and the second covers a part of the system
 * prompt that depends on the kind of turn. Both share the constants below.
 */
import type { Contact, LocalMessage, UserProfile } from '@/model';
import { buildChatCompletionRequest } from './buildChatCompletionRequest';

/**
 * The Japanese language code lets the first test see that the final instruction follows the role's
 * language and does not fall back to Simplified Chinese.
 */
const contact: Contact = { id: 'role', name: '林深', languageCode: 'ja', tapSuffix: '的肩膀' };
const profile: UserProfile = { id: 'user', name: '小雨', status: '' };
const messages: LocalMessage[] = [
  { id: '1', role: 'system', content: 'note', createdAt: 1 },
  { id: '2', role: 'assistant', content: '{"type":"tap"}', createdAt: 2 },
  { id: '3', role: 'user', content: '在吗', createdAt: 3 },
];

it('contains the system prompt, the event, the history and the final instruction', () => {
  // The final instruction contains the time to the second, so the clock must stand still. Month 0
  // is January, and the date is in local time, which keeps the expected text the same in every
  // time zone.
  jest.useFakeTimers({ now: new Date(2025, 0, 31, 21, 5, 7) });
  const request = buildChatCompletionRequest({ messages, contact, profile, extraContext: 'event' });
  jest.useRealTimers();

  const [rules, event, tap, question, instruction, ...rest] = request.messages;
  // Five messages in total: the chat has three, but its `system` note is left out of the history.
  expect(rest).toEqual([]);
  expect(rules).toEqual({ role: 'system', content: request.systemPrompt });
  expect(event).toEqual({ role: 'system', content: 'event' });
  expect(tap).toEqual({ role: 'assistant', content: '(你拍了拍对方)' });
  expect(question).toEqual({ role: 'user', content: '在吗' });
  expect(instruction!.role).toBe('user');
  expect(instruction!.content).toMatch(
    /^\[系统指令：.*日語.*\]\n\[当前时间：2025-01-31 21:05:07\]$/,
  );
  expect(instruction!.content).not.toContain('简体');
});

it('includes the nudge suffix only if the role is asked for thoughts', () => {
  const promptOf = (isAsyncTurn: boolean) =>
    buildChatCompletionRequest({ messages, contact, profile, isAsyncTurn }).systemPrompt;
  expect(promptOf(true)).toContain('拍一拍后缀：的肩膀');
  expect(promptOf(false)).not.toContain('的肩膀');
});

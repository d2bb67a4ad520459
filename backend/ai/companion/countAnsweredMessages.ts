import { isPainfulConversation } from './mood';
import type { LanguagePatterns } from './phrases';

/**
 * Returns how many of these messages the last reply has already answered, so that the next reply
 * skips them. Returns 0 if an answered message was about something painful, because the next reply
 * should respond to that message, too.
 */
export function countAnsweredMessages(
  messages: string[],
  answered: string[],
  patterns: LanguagePatterns,
): number {
  const isContinued =
    messages.length > answered.length && answered.every((text, index) => text === messages[index]);
  const isPainful = answered.some((text) => isPainfulConversation([text], patterns));
  return isContinued && !isPainful ? answered.length : 0;
}

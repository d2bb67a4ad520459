import { isPainfulConversation } from './mood';
import type { LanguagePatterns } from './phrases';

/**
 * Returns how many of the messages the role's last reply has already answered. The prompt contains
 * them again if the user wrote another message before that reply arrived. Returns 0 if an answered
 * message was about something painful, because the next reply should respond to that message, too.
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

import { isPainfulConversation } from './mood';
import type { LanguagePatterns } from './phrases';

/**
 * Returns how many of the user's new messages the last reply has already answered. If the user
 * sends another message before a reply arrives, the next request contains the answered message
 * again. Painful messages count as unanswered, so that the next reply responds to them, too.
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

import { isUserUpset } from './mood';
import type { LanguagePatterns } from './phrases';

/**
 * Returns how many messages the role should skip, because it has already answered them. If the user
 * sends a message before the reply to the previous message arrives, the next prompt contains both
 * messages, but not that reply. Returns 0 if an answered message is about something painful, so
 * that the role responds to that message again.
 */
export function countAnsweredMessages(
  messages: string[],
  answered: string[],
  patterns: LanguagePatterns,
): number {
  const isContinued =
    messages.length > answered.length && answered.every((text, index) => text === messages[index]);
  const isPainful = answered.some((text) => isUserUpset([text], patterns));
  return isContinued && !isPainful ? answered.length : 0;
}

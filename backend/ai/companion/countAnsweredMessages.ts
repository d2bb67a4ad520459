import { isUserUpset } from './mood';
import type { LanguagePatterns } from './phrases';

/**
 * Returns how many messages the role should skip, because its last reply has already answered them.
 * The prompt contains answered messages again if the user wrote another message before that reply
 * arrived. Returns 0 if an answered message is about something painful, so that the role responds
 * to that message again.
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

import { isUserUpset } from './mood';
import type { LanguagePatterns } from './phrases';

/**
 * Returns how many of the first `messages` to skip. Prompts repeat answered messages if the user
 * writes again before the reply arrives. Returns 0 if an answered message is about something
 * painful, so that the role responds again.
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

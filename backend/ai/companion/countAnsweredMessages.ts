import { isUserUpset } from './mood';
import type { LanguagePatterns } from './phrases';

/**
 * Counts the messages that the role's last reply has already answered, so that the role does not
 * answer them twice. The prompt contains them again if the user wrote another message before that
 * reply arrived. Returns 0 if one of these messages was about something painful, because the role
 * should respond to that message again.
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

import { collectReplyActions } from './collectReplyActions';
import type { ParsedAiResponse } from './replyAction';
import { sanitizeActions } from './sanitizeActions';

/**
 * Builds a reply from the actions in parsed values, and from plain texts. Returns undefined if
 * there is no message that a role can send.
 */
export function buildReplyFromParsedValues(
  values: unknown[],
  roleName: string,
): ParsedAiResponse | undefined {
  const parsed = collectReplyActions(values);
  const messages = sanitizeActions(parsed.messages, roleName);
  return messages.length > 0 ? { ...parsed, messages } : undefined;
}

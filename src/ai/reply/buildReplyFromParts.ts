import { extractActionsFromJson } from './extractActionsFromJson';
import type { ParsedAiResponse } from './replyAction';
import { sanitizeActions } from './sanitizeActions';

/**
 * Builds a reply from the parts of a model's response. Each part is a parsed JSON value or plain
 * text. Returns undefined if no part contains a message that the role can send.
 */
export function buildReplyFromParts(
  parts: unknown[],
  roleName: string,
): ParsedAiResponse | undefined {
  const parsed = extractActionsFromJson(parts);
  const messages = sanitizeActions(parsed.messages, roleName);
  return messages.length > 0 ? { ...parsed, messages } : undefined;
}

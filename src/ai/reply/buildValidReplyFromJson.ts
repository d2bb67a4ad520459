import { extractActionsFromJson } from './extractActionsFromJson';
import type { ParsedAiResponse } from './replyAction';
import { sanitizeActions } from './sanitizeActions';

/**
 * Builds a reply from the parsed parts of the model's response. Returns undefined if no part
 * contains a message that the role can send.
 */
export function buildValidReplyFromJson(
  values: unknown[],
  roleName: string,
): ParsedAiResponse | undefined {
  const parsed = extractActionsFromJson(values);
  const messages = sanitizeActions(parsed.messages, roleName);
  return messages.length > 0 ? { ...parsed, messages } : undefined;
}

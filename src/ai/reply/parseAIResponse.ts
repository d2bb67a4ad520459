import { toObjectOrEmpty } from '@/core/app';
import { extractResponseText } from './extractResponseText';
import { parseJson } from './parseJson';
import { preprocessRoleRecalledMessageFromAi } from './readRecall';
import { isReplyAction, type ParsedAiResponse, type ReplyAction } from './replyAction';

const toReplyActions = (value: unknown): ReplyAction[] =>
  (Array.isArray(value) ? value : [value]).filter(isReplyAction);

/**
 * Parses a reply that has exactly the requested format. Used to evaluate prompts. Chats use
 * `parseModelReply`, which also accepts other formats.
 */
export function parseAIResponse(text: string): ParsedAiResponse {
  const values = parseJson(extractResponseText(text));
  const lines = values.every(isReplyAction) ? values : [];
  const value = values.length > 1 ? lines : values[0];
  const { messages = value, thoughts, reflection } = toObjectOrEmpty(value);
  return {
    messages: toReplyActions(messages).flatMap(
      (action) => preprocessRoleRecalledMessageFromAi(action) ?? [],
    ),
    thoughts: toReplyActions(thoughts),
    reflection: toReplyActions(reflection),
  };
}

import { toRecord } from '@/core/app';
import { extractAnswer } from './extractAnswer';
import { parseJson } from './parseJson';
import { preprocessRoleRecalledMessageFromAi } from './readRecall';
import { isReplyAction, type ParsedAiResponse, type ReplyAction } from './replyAction';

const toActions = (value: unknown): ReplyAction[] =>
  (Array.isArray(value) ? value : [value]).filter(isReplyAction);

/**
 * Parses a reply only if it has exactly the requested form, to evaluate prompts. Chats use
 * `readReply`, which also accepts other forms.
 */
export function parseAIResponse(text: string): ParsedAiResponse {
  const values = parseJson(extractAnswer(text));
  const lines = values.every(isReplyAction) ? values : [];
  const value = values.length > 1 ? lines : values[0];
  const { messages = value, thoughts, reflection } = toRecord(value);
  return {
    messages: toActions(messages).flatMap(
      (action) => preprocessRoleRecalledMessageFromAi(action) ?? [],
    ),
    thoughts: toActions(thoughts),
    reflection: toActions(reflection),
  };
}

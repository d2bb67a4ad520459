import { toObjectOrEmpty } from '@/core/app';
import { removeCodeFencesAndEscapes } from './removeCodeFencesAndEscapes';
import { parseJsonValues } from './parseJsonValues';
import { preprocessRoleRecalledMessageFromAi } from './readRecall';
import { isRoleAction, type ParsedAiResponse, type RoleAction } from './replyAction';

const getValidRoleActions = (value: unknown): RoleAction[] =>
  (Array.isArray(value) ? value : [value]).filter(isRoleAction);

/**
 * Parses a reply that has exactly the requested format. Used to evaluate prompts. Chats use
 * `parseModelReply`, which also accepts other formats.
 */
export function parseAIResponse(text: string): ParsedAiResponse {
  const values = parseJsonValues(removeCodeFencesAndEscapes(text));
  const lines = values.every(isRoleAction) ? values : [];
  const value = values.length > 1 ? lines : values[0];
  const { messages = value, thoughts, reflection } = toObjectOrEmpty(value);
  return {
    messages: getValidRoleActions(messages).flatMap(
      (action) => preprocessRoleRecalledMessageFromAi(action) ?? [],
    ),
    thoughts: getValidRoleActions(thoughts),
    reflection: getValidRoleActions(reflection),
  };
}

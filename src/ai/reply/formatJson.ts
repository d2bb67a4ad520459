import { aiActionsArraySchema } from '@/model';
import { preprocessRoleRecalledMessageFromAi } from './readRecall';
import { isReplyAction, type ReplyAction } from './replyAction';
import { robustParseToArray } from './robustParseToArray';

const formatError = (reason: string, text: string): ReplyAction[] => [
  { type: 'format_error', content: `解析失败: ${reason}\n\n原始内容: ${text}` },
];

/**
 * Reads and validates a reply whole. A reply that is no list of known actions gives one
 * "format_error" action, which is never stored.
 */
export function formatJson(text: string): ReplyAction[] {
  let values: unknown[];
  try {
    values = robustParseToArray(text);
  } catch (error) {
    return formatError((error instanceof Error && error.message) || '未知错误', text);
  }
  const actions = values.flatMap((value) => {
    if (!isReplyAction(value)) return [value];
    // Red packets come from campaigns only.
    if (value.type === 'red_packet') return [];
    return preprocessRoleRecalledMessageFromAi(value) ?? [];
  });
  const checked = aiActionsArraySchema.safeParse(actions);
  if (checked.success) return checked.data;
  const problems = checked.error.issues.map(({ path, message }) => `${path.join('.')}: ${message}`);
  return formatError(problems.join('; '), text);
}

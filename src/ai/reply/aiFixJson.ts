import type { ChatConfig } from '@/model';
import { getAiJson, type GetAiJsonFunction } from '../jobs/completionJob';

/** The JSON format that a prompt requests. */
export type ReplyFormat =
  /** A list of actions, such as messages. */
  | 'action-array'
  /**
   * An object with three lists: messages, thoughts (such as new memories) and reactions to moments
   * (posts in the feed).
   */
  | 'async-object';

/**
 * Explains the reply formats to the model that repairs broken replies. The model deletes everything
 * that is not described here, so a test compares the descriptions with the schemas of the actions.
 */
const FORMAT_DESCRIPTIONS: Record<ReplyFormat, string> = {
  'action-array': `一个 JSON 数组。数组的每个元素都是带有 "type" 字段的对象，各 "type" 的字段如下：
- "text": content (string)
- "sticker": id (string)、name (string)
- "change_status": status_content (string)、leave (boolean)
- "create_memory": memory_content (string)
- "voice_message": content (string)；可选 url (string)、remoteUrl (string)、duration (number)
- "recalled_message": content (string)、thoughts (2 到 5 条 string 的数组)
- "wx_post": post_type ("text" 或 "image")、post_content (string)；可选 image (string)
- "wx_comment": id (string)、comment_content (string)
- "wx_like": id (string)
- "tap": 可选 suffix (string)
- "ban": 没有其他字段
- "transfer": amount (number)；可选 note (string)
- "friend_request_response": decision ("accept" 或 "reject")
- "format_error": content (string)`,

  'async-object': `一个 JSON 对象，有且只有 "messages"、"thoughts"、"reflection" 三个数组。数组的每个元素都是带有 "type" 字段的对象，只能使用以下类型：

"messages"：
- "text": content (string)
- "voice_message": content (string)；可选 url (string)、remoteUrl (string)、duration (number)
- "recalled_message": content (string)、thoughts (2 到 5 条 string 的数组)
- "sticker": id (string)、name (string)
- "tap": suffix (string)
- "transfer": amount (number)、note (string)
- "ban": 可选 offense_level (0 到 10 的 number)
- "change_status": status_content (string)、leave (boolean)

"thoughts"：
- "change_tap_suffix": suffix (string)；可选 reason (string)
- "create_memory": memory_content (string)、importance_score (0 到 10 的 number)
- "wx_post_draft": post_content (string)、share_worthy (0 到 10 的 number)

"reflection"：
- "wx_like": id (string)
- "wx_comment": id (string)、comment_content (string)；可选 reply_to (string)
- "ignore": 没有其他字段`,
};

const buildRepairPrompt = (
  format: ReplyFormat = 'action-array',
) => `你是专业的 JSON 修复工具。请修复下面的 JSON 文本，并返回修复后的 JSON 文本。

期望的结构：
${FORMAT_DESCRIPTIONS[format]}

规则：
1. 只返回修复后的 JSON，不要任何解释。
2. 不要用代码块包裹，直接返回纯 JSON。
3. 确保所有引号、括号、逗号都正确匹配。
4. 严格遵守期望的结构，不要添加多余的字段，也不要遗漏必需的字段。`;

/**
 * Asks a model to repair a malformed reply. Resolves to the repaired text, which is not parsed yet.
 * Rejects if the model fails.
 */
export const aiFixJson = (
  text: string,
  config: Pick<ChatConfig, 'routingKey'>,
  format: ReplyFormat = 'action-array',
  askModel: GetAiJsonFunction = getAiJson,
): Promise<string> =>
  askModel(
    [
      { role: 'system', content: buildRepairPrompt(format) },
      { role: 'user', content: text },
    ],
    config,
    'json_fix_free',
  );

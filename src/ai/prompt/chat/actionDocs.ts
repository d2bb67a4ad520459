/*
 * Turns short records about the role's possible actions into blocks of Chinese prompt text, once,
 * when the module loads. A single formatter gives the blocks the same layout: heading, parameters,
 * JSON example, purpose and notes. The results are plain strings in three tables: actions that
 * make up the reply, thoughts, and reactions to moments. `buildActionsSection` picks entries of
 * the first table by the offered type names, but prints the other two tables whole, in the order
 * of their keys. A rule in a note, such as an amount above 0, is only a request to the model; this
 * code does not check answers.
 */
import { MAX_THOUGHT_LENGTH_BY_SCRIPT } from '@/store/sync';
import { lines } from '../lines';

/**
 * The note on `recalled_message` quotes both limits. They come from the constants of the sync
 * code, so a changed limit reaches the prompt without an edit to the Chinese text.
 */
const { characters, letters } = MAX_THOUGHT_LENGTH_BY_SCRIPT;

interface ActionDescription {
  /** How often the role should use the action, such as "低频" (rarely). */
  tag?: string;
  /**
   * Printed as it stands. The type cannot tie the field names in this text to the fields of
   * `example`, so change both together; otherwise the model reads two different formats for one
   * action.
   */
  parameters: string;
  /**
   * `type` also becomes the heading of the block, so it must equal the key in the table. The index
   * signature accepts any other field, which means that the compiler does not notice a misspelled
   * one.
   */
  example: { type: string; [field: string]: unknown };
  purpose: string;
  /**
   * One note goes on the same line as its label, and two or more become a numbered list. If the
   * field is left out, the block ends with the purpose.
   */
  notes?: string[];
}

/**
 * For example, `ban` has a tag and two notes, so its heading is `ban (极低频)`, and `1. …` and `2. …`
 * follow below `注意:`. `sticker` has neither a tag nor a second note, so its heading is the bare
 * type and its note follows `注意: ` directly. The two conditions on `notes.length` exclude each
 * other, and both are false for an empty list. `JSON.stringify` keeps the example on one line; the
 * prompt tests depend on this, and on the order of the first three lines, to find and parse the
 * examples.
 */
const formatActionDescription = ({
  tag,
  parameters,
  example,
  purpose,
  notes = [],
}: ActionDescription): string =>
  lines(
    tag ? `${example.type} (${tag})` : example.type,
    `参数: ${parameters}`,
    `示例: ${JSON.stringify(example)}`,
    `用途: ${purpose}`,
    notes.length === 1 && `注意: ${notes[0]}`,
    notes.length > 1 && lines('注意:', ...notes.map((note, i) => `${i + 1}. ${note}`)),
  );

/** The actions that a role can use in its reply, as the prompt describes them. */
export const MESSAGE_TYPES = {
  text: formatActionDescription({
    parameters: 'content (string)',
    example: { type: 'text', content: '刚刚在想你会不会找我' },
    purpose: '回复、表达、分享。像真人打字一样有节奏，该停顿就停顿，该断句就断句。',
  }),
  voice_message: formatActionDescription({
    parameters: 'content (string)',
    example: { type: 'voice_message', content: '我在路上，晚点跟你说' },
    purpose: '不方便打字、想用声音传递情绪、想让对方感到你就在身边时使用。',
  }),
  recalled_message: formatActionDescription({
    parameters:
      'content (string)：你差点发出去、又收回的那句话；thoughts (array of strings)：收回之后的 2 到 5 句内心独白',
    example: {
      type: 'recalled_message',
      content: '其实我一直在等你的消息',
      thoughts: ['手太快了', '没看见吧', '先装没事'],
    },
    purpose:
      '害羞、嘴硬、冲动、吃醋、试探过头、太暧昧、快要露馅，或吐槽之后后悔时使用。一条 recalled_message 就是这一轮的主要回复，不需要再补文字。',
    notes: [
      'content 必须是你差点说出口的原话，不能是“我撤回了一条消息”这类旁白。',
      `thoughts 每句最多 ${characters} 个字（用字母书写的语言最多 ${letters} 个字母，含空格），不带标点；写当下的感受，不写机械的动作词。`,
      'thoughts 的任何一句都不能提到删除。',
      '本对话还没有撤回过时，如果对方追问你的真心、你差点承认却害羞了，或者一时情绪上头：必须使用撤回，不能用 text 直接说出心意。',
      '聊到敏感话题（前任、开过头的玩笑）或挖苦过头之后，可以撤回。',
      '一轮的 messages 里最多只有一条 recalled_message。',
    ],
  }),
  sticker: formatActionDescription({
    parameters: 'id (string)、name (string)',
    example: { type: 'sticker', id: 'sticker_123', name: '开心' },
    purpose: '表达情绪、调节气氛、代替简单的文字。',
    notes: ['id 和 name 必须取自“可用表情列表”。'],
  }),
  change_status: formatActionDescription({
    parameters: 'status_content (string)、leave (boolean)：是否忙碌或离开',
    example: { type: 'change_status', status_content: '在窗边发呆', leave: false },
    purpose: '心情变了、想让对方从你的状态里读懂什么，或表明你此刻在做什么。',
  }),
  transfer: formatActionDescription({
    tag: '低频',
    parameters: 'amount (number)、note (string)',
    example: { type: 'transfer', amount: 88, note: '去买点好吃的' },
    purpose: '生日和节日的惊喜、宠对方或哄对方、道歉之后和好。',
    notes: ['只在以上特殊情境中使用。', '金额由你的人设决定。', 'amount 必须大于 0。'],
  }),
  ban: formatActionDescription({
    tag: '极低频',
    parameters: 'offense_level (number, 0-10)',
    example: { type: 'ban', offense_level: 9 },
    purpose: '被深深冒犯或彻底失望，准备断绝联系时使用。',
    notes: ['只用于警告无效之后的严重冒犯。', '冒犯涉及最高指令时，offense_level 必须为 10。'],
  }),
  tap: formatActionDescription({
    tag: '极低频',
    parameters: 'suffix (string)',
    example: { type: 'tap', suffix: '小脑袋' },
    purpose: '不知道说什么、又想回应对方时使用。对方会看到“你拍了拍ta的{suffix}”。',
  }),
} as const;

/**
 * Derived from the keys of the table, so a new action needs a description here before other code
 * can offer it under this type.
 */
export type MessageTypeName = keyof typeof MESSAGE_TYPES;

/**
 * What a role can do besides sending messages, as the prompt describes it to the model. In the
 * code, these actions are called "thoughts".
 */
export const THOUGHT_TYPES = {
  change_tap_suffix: formatActionDescription({
    parameters: 'suffix (string)',
    example: { type: 'change_tap_suffix', suffix: '肩膀说今晚早点睡' },
    purpose: '给对方一个调皮的小惊喜。',
  }),
  create_memory: formatActionDescription({
    parameters: 'memory_content (string)、importance_score (number, 0-10)',
    example: { type: 'create_memory', memory_content: '对方对花生过敏', importance_score: 8 },
    purpose: '记住对方的重要信息、喜好和习惯，以及你们共同的回忆。',
    notes: ['不要记录临时的事情，也不要重复记录。', 'importance_score 是重要程度。'],
  }),
  wx_post_draft: formatActionDescription({
    parameters: 'post_content (string)、share_worthy (number, 0-10)',
    example: { type: 'wx_post_draft', post_content: '今天的晚霞有点好看', share_worthy: 7 },
    purpose: '分享心情、记录生活、抒发感想，或悄悄暗示对方。',
    notes: ['对方提到发动态时必须使用。', 'share_worthy 是内容的质量。'],
  }),
} as const;

/**
 * The role's possible reactions to the user's moments (posts in the feed) and comments, as the
 * prompt describes them.
 */
export const REFLECTION_TYPES = {
  wx_like: formatActionDescription({
    parameters: 'id (string)',
    example: { type: 'wx_like', id: 'moment_123' },
    purpose: '给对方的动态点赞。',
  }),
  wx_comment: formatActionDescription({
    parameters: 'id (string)、comment_content (string)、reply_to (string, 可选)',
    example: {
      type: 'wx_comment',
      id: 'moment_123',
      comment_content: '下次带上我',
      reply_to: 'comment_456',
    },
    purpose: '评论对方的动态；reply_to 用来回复某一条评论。',
    notes: ['id 是动态的 ID，reply_to 是评论的 ID，不要混淆。'],
  }),
  ignore: formatActionDescription({
    parameters: '无',
    example: { type: 'ignore' },
    purpose: '看到了，但选择不回应。',
  }),
} as const;

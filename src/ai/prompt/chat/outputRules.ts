import type { buildConstraints } from '../constraints';
import { lines } from '../lines';
import type { ReplyRequirements } from './promptRequirements';

type PromptConstraints = ReturnType<typeof buildConstraints>;

const CORE_RULES_HEADING = '## 核心要求 (必须严格遵守)';
const FIELD_RULES_HEADING = '### 字段逻辑约束';
const PROHIBITIONS_HEADING = '### 禁止行为 (红线)';
const EXAMPLE_HEADING = '### 正确示例';
const ONLY_JSON_RULE = '不要使用 Markdown 代码块，JSON 前后不要有任何文字。';
const NO_EXPLANATIONS_RULE = '- 禁止在 JSON 之外添加任何解释性字符。';

function describeRequiredActionsInReply(requirements: ReplyRequirements): string {
  const recallOption = requirements.recall === 'none' ? '' : ' 或 type="recalled_message"';
  const items = [
    `- 必需项：messages 中至少包含一个 type="text"${recallOption} 的动作`,
    requirements.mustChangeTapSuffix && '；thoughts 中至少包含一个 type="change_tap_suffix" 的动作',
    requirements.mustCreateMemory && '；thoughts 中至少包含一个 type="create_memory" 的动作',
    requirements.mustDraftPost && '，并且至少包含一个 type="wx_post_draft" 的动作',
  ];
  return `${items.filter(Boolean).join('')}。`;
}

const buildJsonObjectFormatRules = (
  name: string,
  requirements: ReplyRequirements,
  constraints: PromptConstraints,
): string =>
  lines(
    `# 任务：扮演 ${name} 生成回复数据`,
    CORE_RULES_HEADING,
    `- 输出必须是一个能被严格的 JSON 解析器解析的 JSON 对象。${ONLY_JSON_RULE}`,
    constraints.actionConstraint,
    constraints.languageConstraint,
    '## 输出格式 (必须严格遵守)',
    '### 输出结构定义',
    '{',
    '  "messages": [{"type": "text", "content": "..."}, ...],',
    '  "thoughts": [],',
    '  "reflection": []',
    '}',
    FIELD_RULES_HEADING,
    `- messages 数组包含 ${requirements.minMessages} 到 ${requirements.maxMessages} 条消息。`,
    '- thoughts 和 reflection 必须作为顶层字段存在；没有内容时写空数组 []。',
    describeRequiredActionsInReply(requirements),
    PROHIBITIONS_HEADING,
    '- 禁止直接返回数组（不要以 [ 开头）。',
    '- 禁止直接返回单个动作对象（不要以 {"type" 开头）。',
    NO_EXPLANATIONS_RULE,
    EXAMPLE_HEADING,
    '{"messages":[{"type":"text","content":"hi"}],"thoughts":[],"reflection":[]}',
  );

const buildJsonArrayFormatRules = (
  name: string,
  requirements: ReplyRequirements,
  constraints: PromptConstraints,
): string =>
  lines(
    `# 任务：扮演 ${name} 生成回复`,
    CORE_RULES_HEADING,
    `- 输出必须是一个能被严格的 JSON 解析器解析的 JSON 数组。${ONLY_JSON_RULE}`,
    constraints.actionConstraint,
    constraints.languageConstraint,
    '### 结构定义(必须严格遵守)',
    '[{ ... }]',
    EXAMPLE_HEADING,
    '[{"type":"text","content":"hi"}]',
    '[{"type":"text","content":"hi"},{"type":"change_status","status_content":"在线","leave":false}]',
    FIELD_RULES_HEADING,
    `- 数组包含 ${requirements.minMessages} 到 ${requirements.maxMessages} 个元素。`,
    '- 至少包含一个 type="text" 的对象。',
    `- 可用类型 (type)：${requirements.offeredTypes.join(', ')}。`,
    PROHIBITIONS_HEADING,
    '- 禁止返回没有被数组包裹的动作对象。',
    NO_EXPLANATIONS_RULE,
  );

export const buildOutputRules = (
  name: string,
  requirements: ReplyRequirements,
  constraints: PromptConstraints,
): string =>
  requirements.isObjectAnswer
    ? buildJsonObjectFormatRules(name, requirements, constraints)
    : buildJsonArrayFormatRules(name, requirements, constraints);

import { MESSAGE_TYPES, REFLECTION_TYPES, THOUGHT_TYPES } from './actionDocs';
import type { ReplyRequirements } from './promptRequirements';

const joinDescriptions = (descriptions: readonly string[]) => descriptions.join('\n\n');

/**
 * Prompt rules that urge the role to take back ("recall") a message at the next opportunity. Used
 * if the role has not recalled any of its recent messages.
 */
const PROMPT_ENCOURAGING_MESSAGE_RECALL = `## 角色撤回（本对话尚未撤回过，本轮优先）
- 害羞、嘴硬、吃醋、情绪上头、差点说漏嘴、试探过头、太暧昧，或流露了心意又想收回时：messages 的主要回复必须是一条 recalled_message，不能用 text 直接说出心意。
- 对方追问你的真心、你差点承认却害羞了时：messages 必须包含 recalled_message，content 写你差点说出口的那句话；不能用 text 假装描述撤回，也不能用 transfer 代替。
- 情绪激动得近乎表白，或逞强之后马上后悔时，也优先撤回。
- 有了 recalled_message 就不需要再补文字；每轮最多一条 recalled_message。`;

const PROMPT_ALLOWING_MESSAGE_RECALL = `## 角色撤回（可选用）
- 历史中如果已经有你撤回自己消息的记录（可能来自更早的对话），再次强烈后悔时仍然可以撤回；其他时候正常使用文字、表情、转账等（表情和转账不受此限制）。
- 吐槽、挖苦，或提到前任等敏感话题之后，可以撤回。
- 发出太黏人、太直白或太主动、但还算不上承认心意的话之后，可以撤回。
- 每轮最多一条 recalled_message。`;

export function buildActionsSection(requirements: ReplyRequirements): string {
  const parts = [
    requirements.isObjectAnswer ? '### [messages]' : '### 可用类型',
    joinDescriptions(requirements.offeredTypes.map((type) => MESSAGE_TYPES[type])),
  ];
  if (requirements.isAsyncTurn)
    parts.push('### [thoughts]', joinDescriptions(Object.values(THOUGHT_TYPES)));
  if (requirements.hasEvents)
    parts.push('### [reflection]', joinDescriptions(Object.values(REFLECTION_TYPES)));
  if (requirements.recall !== 'none') {
    // Describe the recall action a second time at the end, because models overlook it among the
    // other actions.
    const rules =
      requirements.recall === 'urged'
        ? PROMPT_ENCOURAGING_MESSAGE_RECALL
        : PROMPT_ALLOWING_MESSAGE_RECALL;
    parts.push(MESSAGE_TYPES.recalled_message, rules);
  }
  return parts.join('\n');
}

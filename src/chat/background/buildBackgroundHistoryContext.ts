import { buildPromptHistoryLines, formatPromptHistoryContent, lines } from '@/ai';
import type { LocalMessage } from '@/model';

/**
 * Each further message on the same day uses the next prompt. Without a daily limit, the messages
 * are not counted, so all of them use the first prompt.
 */
const PROMPTS_TO_START_NEW_TOPIC = [
  '分享一件最近發生的具體事情，或一個剛剛注意到的小細節，並把它和對方連結起來；不要用泛泛的問候開頭。',
  '從聊天記錄中一段具體的共同回憶或對方的偏好出發，但不要重述已經講過的事。',
  '問一個具體、容易回答、關於選擇或看法的問題；絕對不要問對方在不在、在做什麼。',
  '分享一個新的想法或感受，並說出明確的理由；不要只是說想對方、無聊，或要求回覆。',
];

const RECENT_MESSAGE_COUNT = 3;

/**
 * Returns the part of the prompt with the chat history, and with the rules for a message that
 * starts a new topic.
 */
export function buildBackgroundHistoryContext(
  history: readonly LocalMessage[],
  roleName: string,
  supplementalContext: string,
  sentTodayCount = 0,
): string {
  const recentMessages = history
    .filter(({ role }) => role === 'assistant')
    .slice(-RECENT_MESSAGE_COUNT)
    .map(({ content }) => `- ${formatPromptHistoryContent(content)}`);
  return lines(
    '【最近的聊天記錄】',
    ...buildPromptHistoryLines(history, roleName),
    '【本輪主動訊息規則（必須遵守）】',
    '- 這是一則開啟新話題的主動訊息，不要假裝在回覆一則不存在的訊息。',
    '- 不得重複你最近幾則訊息的開場、核心話題、問題或生活事件；只替換同義詞也算重複。',
    '- 如果對方還沒有回覆你的上一則訊息，不要再問同一個問題，改說另一個具體的生活細節、共同回憶或輕鬆的分享。',
    '- 不要傳送對任何人都適用的空洞問候。',
    `- 本輪的切入方式：${PROMPTS_TO_START_NEW_TOPIC[sentTodayCount % PROMPTS_TO_START_NEW_TOPIC.length]}`,
    '【最近角色已發內容（禁止仿寫）】',
    ...(recentMessages.length > 0 ? recentMessages : ['- 無']),
    '【補充背景（低優先級）】',
    supplementalContext || '無',
    '- 以聊天記錄為主要依據，補充背景只用來增加細節；不得編造與記錄相衝突的事件。',
    '- 只輸出系統訊息所定義的 JSON 動作陣列。',
  );
}

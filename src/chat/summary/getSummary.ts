import { formatPromptHistoryContent, isAwaitingModeration } from '@/ai';
import type { AutoSummary, ChatConfig } from '@/model';
import { MessageRepository } from '@/store';
import { requestSummary } from './requestSummary';

const MAX_SUMMARIZED_MESSAGES = 200;
/** A translation key, because the error is shown to the user. */
const EMPTY_RESPONSE_ERROR = 'AI 回复出错';

export type SummaryResult = Required<
  Pick<AutoSummary, 'summary' | 'lastSummaryIndex' | 'lastSummarizedAt'>
>;

/** The summary of a chat without messages. */
const EMPTY_SUMMARY: SummaryResult = { summary: '', lastSummaryIndex: 0, lastSummarizedAt: 0 };

/**
 * Summarizes the newest messages of a chat, except texts that moderation has not approved yet.
 * Rejects if the request fails or the AI returns an empty text.
 */
export async function getSummary(
  chatId: string,
  prompt: string,
  config: Pick<ChatConfig, 'routingKey'>,
): Promise<SummaryResult> {
  const stored = await MessageRepository.getMessages(chatId, { limit: MAX_SUMMARIZED_MESSAGES });
  const messages = stored.filter((message) => !isAwaitingModeration(message));
  const last = messages.at(-1);
  if (!last) return EMPTY_SUMMARY;

  const transcript = messages
    .map(({ role, content }) => `${role}: ${formatPromptHistoryContent(content.trim())}`)
    .join('\n');
  const summary = await requestSummary(prompt, transcript, config);
  // Reject empty summaries, because callers would replace the existing summary with an empty text.
  if (!summary.trim()) throw new Error(EMPTY_RESPONSE_ERROR);
  return {
    summary,
    // The app stores this number, but uses only `lastSummarizedAt` to decide when the next summary
    // is due.
    lastSummaryIndex: await MessageRepository.getCount(chatId),
    lastSummarizedAt: last.createdAt || Date.now(),
  };
}

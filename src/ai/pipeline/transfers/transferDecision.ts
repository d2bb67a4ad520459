import { z } from 'zod';
import { tryParse } from '@/core/app';
import type { ChatConfig, Contact, TransferMessageContent } from '@/model';
import { getAiJson, type GetAiJsonFunction } from '../../jobs/completionJob';
import type { CompletionJobType } from '../../jobs/completionRequest';
import { buildTransferDecisionContext, getTransferDecisionPrompt } from './transferPrompt';

/** Returns the non-empty texts of a list. Also accepts a single text instead of a list. */
const toTrimmedTexts = (value: unknown): string[] =>
  [value]
    .flat()
    .filter((text) => typeof text === 'string')
    .map((text) => text.trim())
    .filter(Boolean);

/**
 * The schema of the model's decision. Also accepts the field `message` instead of `messages`, since
 * some models write that.
 */
const transferDecisionSchema = z
  .object({
    action: z.enum(['accept', 'reject']),
    messages: z.unknown().optional(),
    message: z.unknown().optional(),
  })
  .transform(({ action, messages, message }) => {
    const comments = toTrimmedTexts(messages);
    return { action, messages: comments.length > 0 ? comments : toTrimmedTexts(message) };
  });

/**
 * Whether the role accepts a transfer of money from the user, and what the role writes about the
 * transfer (`messages`).
 */
export type TransferDecision = z.infer<typeof transferDecisionSchema>;

const SILENT_TRANSFER_REJECTION: TransferDecision = { action: 'reject', messages: [] };

/**
 * Asks the model whether a role accepts a transfer from the user. If the response is invalid or
 * contains no message, the role refuses, because accepting money without a word would look like an
 * error. The promise rejects if the request fails.
 *
 * @param historyText The latest messages of the chat, as lines of text.
 */
export async function getTransferDecision(
  contact: Contact,
  transfer: TransferMessageContent,
  historyText: string,
  config: Pick<ChatConfig, 'routingKey'>,
  jobType: CompletionJobType,
  askModel: GetAiJsonFunction = getAiJson,
): Promise<TransferDecision> {
  const response = await askModel(
    [
      { role: 'system', content: getTransferDecisionPrompt(contact) },
      { role: 'user', content: buildTransferDecisionContext(transfer, historyText) },
    ],
    config,
    jobType,
  );
  const { data } = transferDecisionSchema.safeParse(tryParse(response));
  return data && data.messages.length > 0 ? data : SILENT_TRANSFER_REJECTION;
}

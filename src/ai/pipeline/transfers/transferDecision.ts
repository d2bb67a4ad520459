import { z } from 'zod';
import { tryParse } from '@/core/app';
import type { ChatConfig, Contact, TransferAction } from '@/model';
import {
  getAiJson,
  type AiJobType,
  type RequestCompletionFunction,
} from '../../jobs/completionJob';
import { buildTransferDecisionContext, getTransferDecisionPrompt } from './transferPrompt';

export interface TransferDecision {
  action: 'accept' | 'reject';
  /** The role's comments on the decision. */
  messages: string[];
}

const isString = (value: unknown): value is string => typeof value === 'string';

const transferDecisionSchema = z.object({
  action: z.enum(['accept', 'reject']),
  messages: z.unknown().optional(),
  message: z.unknown().optional(),
});

/**
 * Parses the model's decision. If there are no comments from the role, returns a rejection, since a
 * silent acceptance would look like an error.
 */
function parseTransferDecision(answer: string): TransferDecision {
  const decision = transferDecisionSchema.safeParse(tryParse(answer)).data;
  const trim = (texts: unknown[]) =>
    texts
      .filter(isString)
      .map((text) => text.trim())
      .filter(Boolean);
  const listed = trim(Array.isArray(decision?.messages) ? decision.messages : []);
  const messages = listed.length > 0 ? listed : trim([decision?.message]);
  return decision && messages.length > 0
    ? { action: decision.action, messages }
    : { action: 'reject', messages: [] };
}

/**
 * Asks the model whether a role accepts a transfer from the user. The promise rejects if the model
 * fails.
 */
export const getTransferDecision = async (
  contact: Contact,
  transfer: TransferAction,
  historyText: string,
  config: Pick<ChatConfig, 'routingKey'>,
  jobType: AiJobType,
  askModel: RequestCompletionFunction = getAiJson,
): Promise<TransferDecision> =>
  parseTransferDecision(
    await askModel(
      [
        { role: 'system', content: getTransferDecisionPrompt(contact) },
        { role: 'user', content: buildTransferDecisionContext(transfer, historyText) },
      ],
      config,
      jobType,
    ),
  );

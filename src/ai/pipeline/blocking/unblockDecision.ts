import { z } from 'zod';
import { tryParse } from '@/core/app';
import type { ChatConfig, Contact } from '@/model';
import { getAiJson, type GetAiJsonFunction } from '../../jobs/completionJob';
import { buildUnblockDecisionContext, getUnblockDecisionPrompt } from './unblockPrompt';

const unblockDecisionSchema = z.looseObject({
  action: z.enum(['keep_blocked', 'change_status', 'unblock_and_reply']),
  /** The role's new status text. */
  status: z.string().optional().catch(undefined),
  message: z.string().optional().catch(undefined),
});

export type UnblockDecision = z.infer<typeof unblockDecisionSchema>;

/**
 * Asks the model whether a role unblocks the user. Without a valid answer, the user stays blocked.
 * Never rejects.
 */
export async function getUnblockDecision(
  contact: Contact,
  message: string,
  conversation: string,
  config: Pick<ChatConfig, 'routingKey'>,
  askModel: GetAiJsonFunction = getAiJson,
): Promise<UnblockDecision> {
  const answer = await askModel(
    [
      { role: 'system', content: getUnblockDecisionPrompt(contact) },
      { role: 'user', content: buildUnblockDecisionContext(message, conversation) },
    ],
    config,
  ).catch(() => null);
  const decision = unblockDecisionSchema.safeParse(tryParse(answer));
  return decision.success ? decision.data : { action: 'keep_blocked' };
}

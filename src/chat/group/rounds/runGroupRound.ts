import { BILL_TITLE_GROUP_SEND_MESSAGE, getAiJson, isAuditRejectError } from '@/ai';
import { UNREADABLE_REPLY_ERROR } from '@/ai/pipeline/run/replyFailure';
import { logger } from '@/core/diagnostics';
import { throwIfAborted } from '@/core/events';
import { configAtom, store } from '@/core/state';
import {
  buildGroupDirectorRequestMessages,
  GroupReplyError,
  readDirectorReply,
  type GroupDirectorOutput,
} from '../director';
import type { GroupRoundInput } from './types';
import { waitUnlessAborted } from './abortableWaits';

/**
 * Requests the next messages of several members from the AI, but does not show them. Rejects if the
 * request fails, if the reply cannot be parsed, or as soon as the signal is aborted.
 */
export async function runGroupRound(
  input: GroupRoundInput & { signal: AbortSignal },
): Promise<GroupDirectorOutput & { jobId?: string }> {
  const { members, context, cid, enableMemories, signal } = input;
  throwIfAborted(signal);
  // No member is left to speak, so skip the request, which costs money.
  if (members.length === 0) throw new GroupReplyError('no_turns', UNREADABLE_REPLY_ERROR);

  const extractMemories = enableMemories && (input.extractMemories ?? true);
  const request = buildGroupDirectorRequestMessages({
    members,
    context,
    enableMemories,
    extractMemories,
  });
  // The id of the AI job that writes the round. Undefined until the server has accepted the
  // request, unless an earlier attempt has started the job.
  let latestJobId = input.jobId;
  const response = getAiJson(request, store.get(configAtom), undefined, {
    cid,
    billTitle: BILL_TITLE_GROUP_SEND_MESSAGE,
    jobId: input.jobId,
    idempotencyKey: input.idempotencyKey,
    onJob(state, jobId) {
      latestJobId = jobId;
      input.onJob?.(state, jobId);
    },
  });
  let reply: string;
  try {
    reply = await waitUnlessAborted(signal, response);
  } catch (error) {
    if (!signal.aborted && !isAuditRejectError(error)) logFailure(error);
    throw error;
  }
  return { ...readDirectorReply(reply, members, extractMemories), jobId: latestJobId };
}

/** Logs only the name of the error, since its message may quote the user's texts. */
function logFailure(error: unknown): void {
  const name = error instanceof Error ? error.name : 'unknown';
  logger.warning('[group] runGroupRound failed', name);
}

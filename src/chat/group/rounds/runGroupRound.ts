import {
  BILL_TITLE_GROUP_SEND_MESSAGE,
  getAiJson,
  isAuditRejectError,
  type AiRequestMessage,
} from '@/ai';
import { UNREADABLE_REPLY_ERROR_TEXT } from '@/ai/pipeline/run/replyFailure';
import { logger } from '@/core/diagnostics';
import { throwIfAborted } from '@/core/events';
import { atomStore, configAtom } from '@/core/state';
import {
  buildGroupDirectorRequestMessages,
  GroupReplyError,
  parseGroupChatReply,
  type GroupDirectorOutput,
} from '../director';
import type { GroupReplyAiInput } from './types';
import { waitUnlessAborted } from './abortableWaits';

type CancellableAiInput = GroupReplyAiInput & { signal: AbortSignal };

/**
 * Requests the members' next messages from the AI. Rejects on failure, and as soon as `signal` is
 * aborted.
 *
 * An abort does not stop the AI's job, which the user pays for. `onJob` still reports the job's
 * progress, so that the reply can be fetched later.
 */
export async function runGroupRound(
  input: CancellableAiInput,
): Promise<GroupDirectorOutput & { jobId?: string }> {
  const { members, context, enableMemories, signal } = input;
  throwIfAborted(signal);
  // If no member is left to speak, do not send the request, which costs money.
  if (members.length === 0) throw new GroupReplyError('no_turns', UNREADABLE_REPLY_ERROR_TEXT);

  const extractMemories = enableMemories && (input.extractMemories ?? true);
  const request = buildGroupDirectorRequestMessages({
    members,
    context,
    enableMemories,
    extractMemories,
  });
  const { reply, jobId } = await requestReply(request, input);
  return { ...parseGroupChatReply(reply, members, extractMemories), jobId };
}

/**
 * Requests the text of the round from the AI. Resolves to the text and the id of the job that has
 * written it.
 */
async function requestReply(
  request: AiRequestMessage[],
  { cid, jobId, idempotencyKey, onJob, signal }: CancellableAiInput,
): Promise<{ reply: string; jobId?: string }> {
  // The id of the job that writes the reply: the job of an earlier attempt, or a new job, whose id
  // is only known from `onJob`.
  let currentJobId = jobId;
  // The third argument is the type of the AI job, which is undefined for ordinary replies.
  const response = getAiJson(request, atomStore.get(configAtom), undefined, {
    cid,
    billTitle: BILL_TITLE_GROUP_SEND_MESSAGE,
    jobId,
    idempotencyKey,
    onJob(state, newJobId) {
      currentJobId = newJobId;
      onJob?.(state, newJobId);
    },
  });
  try {
    const reply = await waitUnlessAborted(signal, response);
    return { reply, jobId: currentJobId };
  } catch (error) {
    if (!signal.aborted && !isAuditRejectError(error)) {
      // Log only the name of the error, since its message may quote the user's texts.
      const name = error instanceof Error ? error.name : 'unknown';
      logger.warning('[group] runGroupRound failed', name);
    }
    throw error;
  }
}

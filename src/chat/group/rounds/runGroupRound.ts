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
import type { GroupRoundInput } from './types';
import { waitUnlessAborted } from './abortableWaits';

type CancellableInput = GroupRoundInput & { signal: AbortSignal };

/**
 * Requests the members' next messages from the AI. Rejects on failure, and as soon as `signal` is
 * aborted.
 *
 * An abort does not stop the AI's job, which the user pays for. `onJob` still reports the job's
 * progress, so that the reply can be fetched later.
 */
export async function runGroupRound(input: CancellableInput): Promise<GroupDirectorOutput> {
  const { members, context, enableMemories, signal } = input;
  throwIfAborted(signal);
  // If no member is left to speak, do not send the request, which costs money.
  if (members.length === 0) throw new GroupReplyError('no_turns', UNREADABLE_REPLY_ERROR_TEXT);

  const extractMemories = enableMemories && (input.extractMemories ?? true);
  const messages = buildGroupDirectorRequestMessages({
    members,
    context,
    enableMemories,
    extractMemories,
  });
  const reply = await requestReply(messages, input);
  return parseGroupChatReply(reply, members, extractMemories);
}

async function requestReply(
  messages: AiRequestMessage[],
  { cid, jobId, idempotencyKey, onJob, signal }: CancellableInput,
): Promise<string> {
  const options = { cid, jobId, idempotencyKey, onJob, billTitle: BILL_TITLE_GROUP_SEND_MESSAGE };
  try {
    const reply = getAiJson(messages, atomStore.get(configAtom), undefined, options);
    return await waitUnlessAborted(signal, reply);
  } catch (error) {
    if (!signal.aborted && !isAuditRejectError(error)) {
      // Log only the name of the error, since its message may quote the user's texts.
      const name = error instanceof Error ? error.name : 'unknown';
      logger.warning('[group] runGroupRound failed', name);
    }
    throw error;
  }
}

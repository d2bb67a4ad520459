import { BILL_TITLE_GROUP_SEND_MESSAGE, getAiJson, isAuditRejectError } from '@/ai';
import { UNREADABLE_REPLY } from '@/ai/pipeline/run/replyFailure';
import { logger } from '@/core/diagnostics';
import { configAtom, store } from '@/core/state';
import {
  buildGroupDirectorRequestMessages,
  GroupReplyError,
  readDirectorReply,
  type GroupDirectorOutput,
} from '../director';
import { untilAborted } from './aborting';
import type { GroupRoundInput } from './types';

const kindOf = (error: unknown): string => (error instanceof Error ? error.name : 'unknown');

const NOTHING: GroupDirectorOutput = { turns: [], memories: [] };

/** Has the AI write what the members say next. An aborted call gives nothing, and never fails. */
export async function runGroupRound({
  members,
  context,
  cid,
  enableMemories,
  extractMemories: isExtracting = true,
  jobId,
  idempotencyKey,
  onJob,
  signal,
}: GroupRoundInput & { signal: AbortSignal }): Promise<GroupDirectorOutput> {
  if (signal.aborted) return NOTHING;
  // There is nobody to say the answer, so it is not paid for.
  if (members.length === 0) throw new GroupReplyError('no_turns', UNREADABLE_REPLY);
  const extractMemories = enableMemories && isExtracting;
  const request = buildGroupDirectorRequestMessages({
    members,
    context,
    enableMemories,
    extractMemories,
  });
  const billTitle = BILL_TITLE_GROUP_SEND_MESSAGE;
  const options = { cid, billTitle, jobId, idempotencyKey, onJob };
  const asking = getAiJson(request, store.get(configAtom), undefined, options);
  const reply = await untilAborted(asking, signal).catch((error: unknown) => {
    // The server's words may quote what the user wrote.
    if (!isAuditRejectError(error)) logger.warning('[group] runGroupRound failed', kindOf(error));
    throw error;
  });
  if (reply === undefined || signal.aborted) return NOTHING;
  return readDirectorReply(reply, members, extractMemories);
}

import { queryClient, queryKeys } from '@/core/query';
import type { Contact } from '@/model';
import { injectRedPacketAction } from '../../red-packets';
import type { ReplyAction } from '../../reply/replyAction';
import { completeActions } from '../../reply/completeActions';
import { withMessageIds, type ChosenAction } from '../delivery/answerIds';
import { processAndCountActions } from '../limits/processAndCountActions';
import { resolveStickers } from '../stickers/replyStickers';
import type { ReplyRun } from './ReplyRun';

/** A packet uses up the day's limit, so that none is asked for that nobody would see. */
async function addRedPacket(
  run: ReplyRun,
  { id, name }: Contact,
  actions: ReplyAction[],
): Promise<ReplyAction[]> {
  const { redPacketActivityId, idempotencyKey } = run.options;
  const injected = await injectRedPacketAction(
    actions,
    redPacketActivityId,
    id,
    name || '联系人',
    'random',
    idempotencyKey,
  );
  // The packet stays, even if nobody waits for the rest any more.
  if (injected.actions.length === actions.length || run.isOutlived) run.check();
  if (injected.activityNotFound) {
    void queryClient.invalidateQueries({ queryKey: [queryKeys.redPacketActivity] });
  }
  return injected.actions;
}

/** What the role does of what the model wrote, ready to become messages. */
export async function chooseActions(
  run: ReplyRun,
  contact: Contact,
  written: readonly ReplyAction[],
): Promise<ChosenAction[]> {
  const allowed = processAndCountActions(
    written.filter(({ type }) => type !== 'ban'),
    contact,
  );
  const pictured = await run.during(resolveStickers(allowed));
  const actions = completeActions(pictured, contact, run.input.profile.id);
  return withMessageIds(await addRedPacket(run, contact, actions), run.jobId);
}

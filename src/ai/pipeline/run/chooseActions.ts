import { queryClient, queryKeys } from '@/core/query';
import type { Contact } from '@/model';
import { createId } from '@/platform/ids';
import { injectRedPacketAction } from '../../red-packets';
import type { ReplyAction } from '../../reply/replyAction';
import { completeActions } from '../../reply/completeActions';
import { processAndCountActions } from '../limits/processAndCountActions';
import { resolveStickers } from '../stickers/replyStickers';
import type { ReplyRun } from './ReplyRun';

/** An action that becomes a message of its id. */
export type ChosenAction = ReplyAction & { messageId: string };

export const withMessageId = (action: ReplyAction): ChosenAction => ({
  ...action,
  messageId: createId(),
});

/** A packet uses up the day's limit, so that none is asked for that nobody would see. */
async function addRedPacket(
  run: ReplyRun,
  { id, name }: Contact,
  actions: ReplyAction[],
): Promise<ReplyAction[]> {
  const { redPacketActivityId } = run.options;
  const injected = await run.during(
    injectRedPacketAction(actions, redPacketActivityId, id, name || '联系人', 'random'),
  );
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
  return (await addRedPacket(run, contact, actions)).map(withMessageId);
}

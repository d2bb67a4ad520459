import { getSessionSignal } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import type { ReplyAction } from '../reply/replyAction';
import { recordRandomRedPacketLimitReached } from './redPacketActivity';
import { issueRedPacket, type IssuedRedPacket, type RedPacketKind } from './redPacketApi';

export interface RedPacketInjectionResult<Action> {
  /** The actions of the reply. If the server has issued a red packet, it is the last action. */
  actions: Action[];
  redPacketMaxClaimLimitReached: boolean;
  /** Set if the campaign has ended. The list of campaigns is then fetched again. */
  activityNotFound?: true;
}

/**
 * Converts a red packet to an action. Renames the server's field `type` to `redPacketType`, because
 * `type` is the type of the action.
 */
const toRedPacketAction = ({ type = 'random', ...packet }: IssuedRedPacket) => ({
  ...packet,
  redPacketType: type,
  type: 'red_packet' as const,
});

/**
 * Requests a red packet (a gift of money) from a campaign, and adds it to the end of a role's
 * reply. If the server issues no red packet, returns the reply unchanged. Never rejects.
 *
 * @param redPacketId The id of the campaign. Without this id, no red packet is requested.
 * @param senderId The id of the role.
 */
export async function injectRedPacketAction<Action extends ReplyAction>(
  actions: readonly Action[],
  redPacketId: string | undefined,
  senderId: string | undefined,
  senderName: string,
  kind: RedPacketKind = 'fixed',
  idempotencyKey?: string,
): Promise<RedPacketInjectionResult<Action | ReturnType<typeof toRedPacketAction>>> {
  const unchanged = { actions: [...actions], redPacketMaxClaimLimitReached: false };
  if (!redPacketId || !senderId) return unchanged;

  const signal = getSessionSignal();
  const outcome = await issueRedPacket({ redPacketId, senderId, senderName, idempotencyKey });
  switch (outcome.kind) {
    case 'issued':
      return { ...unchanged, actions: [...actions, toRedPacketAction(outcome.packet)] };
    case 'limitReached':
      if (kind === 'random' && !signal.aborted) recordRandomRedPacketLimitReached();
      return { ...unchanged, redPacketMaxClaimLimitReached: true };
    case 'activityNotFound':
      if (!signal.aborted) {
        void queryClient.invalidateQueries({ queryKey: [queryKeys.redPacketActivity] });
      }
      return { ...unchanged, activityNotFound: true };
    case 'failed':
      return unchanged;
  }
}

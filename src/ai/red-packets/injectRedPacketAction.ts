import { getSessionSignal } from '@/core/events';
import type { ReplyAction } from '../reply/replyAction';
import { noteRandomLimitReached } from './redPacketActivity';
import { issueRedPacket, type IssuedRedPacket, type RedPacketKind } from './redPacketApi';

export interface InjectedRedPacket<Action> {
  actions: Action[];
  redPacketMaxClaimLimitReached: boolean;
  /** The list of activities is out of date. */
  activityNotFound?: true;
}

const toAction = ({ type = 'random', ...packet }: IssuedRedPacket) => ({
  ...packet,
  redPacketType: type,
  type: 'red_packet' as const,
});

/** Has a role end its reply with a red packet. Without one, the reply stays as it was. */
export async function injectRedPacketAction<Action extends ReplyAction>(
  actions: readonly Action[],
  redPacketId: string | undefined,
  senderId: string | undefined,
  senderName: string,
  kind: RedPacketKind = 'fixed',
  idempotencyKey?: string,
): Promise<InjectedRedPacket<Action | ReturnType<typeof toAction>>> {
  const unchanged = { actions: [...actions], redPacketMaxClaimLimitReached: false };
  if (!redPacketId || !senderId) return unchanged;

  const signal = getSessionSignal();
  const issued = await issueRedPacket({ redPacketId, senderId, senderName, idempotencyKey });
  if (!issued) return unchanged;
  if (issued === 'activity_not_found') return { ...unchanged, activityNotFound: true };
  if (issued === 'limit_reached') {
    if (kind === 'random' && !signal.aborted) noteRandomLimitReached();
    return { ...unchanged, redPacketMaxClaimLimitReached: true };
  }
  return { ...unchanged, actions: [...actions, toAction(issued)] };
}

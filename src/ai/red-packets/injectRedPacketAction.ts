import { getSessionSignal } from '@/core/events';
import type { ReplyAction } from '../reply/replyAction';
import { recordRandomRedPacketLimitReached } from './redPacketActivity';
import { issueRedPacket, type IssuedRedPacket, type RedPacketKind } from './redPacketApi';

export interface RedPacketInjectionResult<Action> {
  actions: Action[];
  redPacketMaxClaimLimitReached: boolean;
  /** Set if the campaign has ended. The caller then has to refetch the cached list of campaigns. */
  activityNotFound?: true;
}

const toRedPacketAction = ({ type = 'random', ...packet }: IssuedRedPacket) => ({
  ...packet,
  redPacketType: type,
  type: 'red_packet' as const,
});

/**
 * Requests a red packet, and adds it to the end of a role's reply. If the server issues no red
 * packet, returns the reply unchanged. Never rejects.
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
      return { ...unchanged, activityNotFound: true };
    case 'failed':
      return unchanged;
  }
}

import { getSessionSignal } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import type { RoleAction } from '../reply/replyAction';
import { markRedPacketLimitReached } from './redPacketActivity';
import { issueRedPacket, type CreatedRedPacket, type RedPacketKind } from './redPacketApi';

/**
 * Converts a red packet to an action. Renames the server's field `type` to `redPacketType`, because
 * `type` is the type of the action.
 */
const convertRedPacketToRoleAction = ({ type = 'random', ...packet }: CreatedRedPacket) => ({
  ...packet,
  redPacketType: type,
  type: 'red_packet' as const,
});

type RedPacketRoleAction = ReturnType<typeof convertRedPacketToRoleAction>;

interface RedPacketRequestOptions {
  campaignId: string;
  /** The role that sends the red packet. */
  sender: { id: string; name: string };
  redPacketKind: RedPacketKind;
  /** Repeating the request with the same key returns the same red packet. */
  idempotencyKey?: string;
}

type RedPacketRequestOutcome =
  | { kind: 'issued'; action: RedPacketRoleAction }
  /** The user has received the maximum number of red packets. */
  | { kind: 'limitReached' }
  /** The campaign has ended. The list of campaigns is being fetched again. */
  | { kind: 'activityNotFound' }
  | { kind: 'failed' };

/** Requests a red packet (a gift of money) from a campaign. Never rejects. */
export async function requestRedPacketFromServer({
  campaignId,
  sender,
  redPacketKind,
  idempotencyKey,
}: RedPacketRequestOptions): Promise<RedPacketRequestOutcome> {
  const signal = getSessionSignal();
  const outcome = await issueRedPacket({
    redPacketId: campaignId,
    senderId: sender.id,
    senderName: sender.name,
    idempotencyKey,
  });
  if (outcome.kind === 'issued') {
    return { kind: 'issued', action: convertRedPacketToRoleAction(outcome.packet) };
  }
  if (outcome.kind === 'limitReached' && redPacketKind === 'random' && !signal.aborted) {
    markRedPacketLimitReached();
  }
  if (outcome.kind === 'activityNotFound' && !signal.aborted) {
    void queryClient.invalidateQueries({ queryKey: [queryKeys.redPacketActivity] });
  }
  return outcome;
}

interface ReplyWithOptionalRedPacket<Action> {
  /** The actions of the reply. If the server has issued a red packet, it is the last action. */
  actions: Action[];
  redPacketMaxClaimLimitReached: boolean;
  /** True if the server does not know the campaign any more, because the campaign has ended. */
  activityNotFound?: true;
}

/**
 * Requests a red packet (a gift of money) with `requestRedPacketFromServer`, and adds it to the end
 * of a role's reply. Returns the reply unchanged if the server issues no red packet, or if there is
 * no campaign or role. Never rejects.
 */
export async function injectRedPacketAction<Action extends RoleAction>(
  actions: readonly Action[],
  campaignId: string | undefined,
  roleId: string | undefined,
  roleName: string,
  redPacketKind: RedPacketKind = 'fixed',
  idempotencyKey?: string,
): Promise<ReplyWithOptionalRedPacket<Action | RedPacketRoleAction>> {
  const unchanged = { actions: [...actions], redPacketMaxClaimLimitReached: false };
  if (!campaignId || !roleId) return unchanged;

  const outcome = await requestRedPacketFromServer({
    campaignId,
    sender: { id: roleId, name: roleName },
    redPacketKind,
    idempotencyKey,
  });
  switch (outcome.kind) {
    case 'issued':
      return { ...unchanged, actions: [...actions, outcome.action] };
    case 'limitReached':
      return { ...unchanged, redPacketMaxClaimLimitReached: true };
    case 'activityNotFound':
      return { ...unchanged, activityNotFound: true };
    case 'failed':
      return unchanged;
  }
}

import { createId } from '@/platform/ids';
import type { RoleAction } from '../reply/replyAction';
import type { RedPacketKind } from './redPacketApi';
import { requestRedPacketFromServer, type RedPacketRoleAction } from './requestRedPacketFromServer';

interface ReplyWithOptionalRedPacket<Action> {
  /** The actions of the reply. If the server has issued a red packet, it is the last action. */
  actions: Action[];
  redPacketMaxClaimLimitReached: boolean;
  /** True if the campaign has ended. */
  activityNotFound?: true;
}

/**
 * Adds a red packet (a gift of money) to a role's reply, if the server issues one. Never rejects.
 *
 * New code should call `requestRedPacketFromServer`. The parameters of this function cannot change,
 * because it is part of the interface of `src/ai`.
 */
export async function injectRedPacketAction<Action extends RoleAction>(
  actions: readonly Action[],
  campaignId: string | undefined,
  roleId: string | undefined,
  roleName: string,
  redPacketKind: RedPacketKind = 'fixed',
  idempotencyKey = createId(),
): Promise<ReplyWithOptionalRedPacket<Action | RedPacketRoleAction>> {
  if (!campaignId || !roleId) {
    return { actions: [...actions], redPacketMaxClaimLimitReached: false };
  }
  const sender = { id: roleId, name: roleName };
  const outcome = await requestRedPacketFromServer({
    campaignId,
    sender,
    redPacketKind,
    idempotencyKey,
  });
  return {
    actions: outcome.kind === 'issued' ? [...actions, outcome.action] : [...actions],
    redPacketMaxClaimLimitReached: outcome.kind === 'limitReached',
    activityNotFound: outcome.kind === 'campaignNotFound' ? true : undefined,
  };
}

import { getSessionSignal } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import type { Contact } from '@/model';
import type { RoleAction } from '../reply/replyAction';
import { markRedPacketLimitReached } from './redPacketActivity';
import {
  issueRedPacket,
  type CreatedRedPacket,
  type RedPacketCreationOutcome,
  type RedPacketKind,
} from './redPacketApi';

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

/** "Contact" in Chinese. Sent as the name of roles that have no name. */
const DEFAULT_SENDER_NAME = '联系人';

interface RedPacketRequestOptions {
  campaignId: string;
  sender: Pick<Contact, 'id' | 'name'>;
  /** The kind of red packets in the campaign. Only "random" red packets have a daily limit. */
  redPacketKind: RedPacketKind;
  /** Repeating the request with the same key returns the same red packet. */
  idempotencyKey?: string;
}

type RedPacketRequestOutcome =
  | { kind: 'issued'; action: RedPacketRoleAction }
  | Exclude<RedPacketCreationOutcome, { kind: 'issued' }>;

/**
 * Requests a red packet (a gift of money) from a campaign. If the campaign has ended, also
 * refetches the list of campaigns in the background. Never rejects.
 */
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
    senderName: sender.name || DEFAULT_SENDER_NAME,
    idempotencyKey,
  });
  if (outcome.kind === 'issued') {
    return { kind: 'issued', action: convertRedPacketToRoleAction(outcome.packet) };
  }
  if (signal.aborted) return outcome;
  if (outcome.kind === 'limitReached' && redPacketKind === 'random') markRedPacketLimitReached();
  if (outcome.kind === 'campaignNotFound') {
    void queryClient.invalidateQueries({ queryKey: [queryKeys.redPacketActivity] });
  }
  return outcome;
}

interface ReplyWithOptionalRedPacket<Action> {
  /** The actions of the reply. If the server has issued a red packet, it is the last action. */
  actions: Action[];
  redPacketMaxClaimLimitReached: boolean;
  /** True if the campaign has ended. */
  activityNotFound?: true;
}

/**
 * Requests a red packet (a gift of money) with `requestRedPacketFromServer`, and adds it to the end
 * of a role's reply. Returns the actions unchanged if the server issues no red packet, or if there
 * is no campaign or role. Never rejects.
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
    case 'campaignNotFound':
      return { ...unchanged, activityNotFound: true };
    case 'failed':
      return unchanged;
  }
}

import { getSessionSignal } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import type { Contact } from '@/model';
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

export type RedPacketRoleAction = ReturnType<typeof convertRedPacketToRoleAction>;

/** "Contact" in Chinese. Sent as the name of roles that have no name. */
const DEFAULT_SENDER_NAME = '联系人';

interface RedPacketRequestOptions {
  campaignId: string;
  sender: Pick<Contact, 'id' | 'name'>;
  /** The kind of red packets in the campaign. Only "random" red packets have a daily limit. */
  redPacketKind: RedPacketKind;
  /**
   * Repeating the request with the same key returns the same red packet. A "fixed" red packet needs
   * no key, because each user receives it only once.
   */
  idempotencyKey?: string;
}

type RedPacketRequestOutcome =
  | { kind: 'issued'; action: RedPacketRoleAction }
  | Exclude<RedPacketCreationOutcome, { kind: 'issued' }>;

/**
 * Requests a red packet (a gift of money) that the role `sender` gives to the user. Never rejects.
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
  // After a sign-out, do not change the state of the next user.
  if (signal.aborted) return outcome;
  if (outcome.kind === 'limitReached' && redPacketKind === 'random') markRedPacketLimitReached();
  // The campaign has ended, so fetch the current campaigns for the next replies.
  if (outcome.kind === 'campaignNotFound') {
    void queryClient.invalidateQueries({ queryKey: [queryKeys.redPacketActivity] });
  }
  return outcome;
}

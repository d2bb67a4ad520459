import { getSessionSignal } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import type { Contact } from '@/model';
import { markRedPacketLimitReached } from './redPacketActivity';
import {
  issueRedPacket,
  type CreatedRedPacket,
  type RedPacketCreationOutcome,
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

type RedPacketRequestOptions = {
  campaignId: string;
  /** The role that gives the red packet to the user. */
  sender: Pick<Contact, 'id' | 'name'>;
} & (
  | { redPacketKind: 'fixed' }
  /** Repeating the request with the same key returns the same red packet. */
  | { redPacketKind: 'random'; idempotencyKey: string }
);

type RedPacketRequestOutcome =
  | { kind: 'issued'; action: RedPacketRoleAction }
  | Exclude<RedPacketCreationOutcome, { kind: 'issued' }>;

/**
 * Requests a red packet (a gift of money) for the user. If the daily limit is reached or the
 * campaign has ended, updates the app's state, so that later replies send no futile requests. Never
 * rejects.
 */
export async function requestRedPacketFromServer(
  options: RedPacketRequestOptions,
): Promise<RedPacketRequestOutcome> {
  const { campaignId, sender, redPacketKind } = options;
  const session = getSessionSignal();
  const outcome = await issueRedPacket({
    redPacketId: campaignId,
    senderId: sender.id,
    senderName: sender.name || DEFAULT_SENDER_NAME,
    idempotencyKey: redPacketKind === 'random' ? options.idempotencyKey : undefined,
  });
  if (outcome.kind === 'issued') {
    return { kind: 'issued', action: convertRedPacketToRoleAction(outcome.packet) };
  }
  // After a sign-out, do not change the state of the next user.
  if (session.aborted) return outcome;
  // Only "random" red packets have a daily limit.
  if (outcome.kind === 'limitReached' && redPacketKind === 'random') markRedPacketLimitReached();
  // The campaign has ended, so fetch the current campaigns for the next replies.
  if (outcome.kind === 'campaignNotFound') {
    void queryClient.invalidateQueries({ queryKey: [queryKeys.redPacketActivity] });
  }
  return outcome;
}

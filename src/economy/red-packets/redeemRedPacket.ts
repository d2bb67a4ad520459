import { claimRedPacket } from '@/ai/red-packets';
import { getServerError, mayHaveSucceeded, showErrorToast } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { redPacketParamsAtom, store } from '@/core/state';
import type { LocalMessage, RedPacketAction } from '@/model';
import { MODAL_TOAST_PROVIDER_KEY, toast } from '@/platform/toast';
import { readRedPacket } from './readRedPacket';
import { trackRedPacketEvent } from './trackRedPacketEvent';
import { deletePendingClaimMark, markClaimAsPending } from './pendingRedPacketClaims';

const RED_PACKET_CLAIMED_ERROR_CODE = 2602;
const RED_PACKET_EXPIRED_ERROR_CODE = 2606;

/**
 * The ids of the red packets that are being claimed. Stored outside of the components, because a
 * claim continues when the user leaves the chat.
 */
const redPacketIdsBeingClaimed = new Set<string>();

type RedPacketClaimOutcome =
  /** The user has received the money from a claim on this device. */
  | { kind: 'claimed'; claimedAt: string }
  /** The user has already claimed the red packet on another device. */
  | { kind: 'claimedElsewhere' }
  | { kind: 'expired' }
  /** The user can try again. */
  | { kind: 'failed' };

const CLAIM_REFUSED_TEXTS = { expired: '手慢了，红包已过期', claimedElsewhere: '红包已领取' };

const showClaimError = (error?: unknown): void =>
  showErrorToast(error, i18n.t('领取失败，请稍后重试'), { providerKey: MODAL_TOAST_PROVIDER_KEY });

/** Claims a red packet on the server. Never rejects: shows a toast after an unexpected error. */
async function claimOnServer(packetId: string): Promise<RedPacketClaimOutcome> {
  // Before the claim, mark its result as unknown. If the response is lost, the next claim finds the
  // mark, and knows that this claim may have succeeded.
  const wasUnclear = await markClaimAsPending(packetId);
  try {
    const response = await claimRedPacket({ recordId: packetId });
    if (response?.claimedAt) return { kind: 'claimed', claimedAt: response.claimedAt };
    // The server may have paid out the red packet, so keep the mark that the result is unknown.
    showClaimError();
    return { kind: 'failed' };
  } catch (error) {
    const { code } = getServerError(error);
    if (code === RED_PACKET_EXPIRED_ERROR_CODE) return { kind: 'expired' };
    if (code === RED_PACKET_CLAIMED_ERROR_CODE) {
      // The red packet was already claimed. If the result of an earlier claim on this device was
      // unknown, that claim has succeeded. Otherwise, the user has claimed the red packet on
      // another device.
      return wasUnclear
        ? { kind: 'claimed', claimedAt: new Date(getServerTime()).toISOString() }
        : { kind: 'claimedElsewhere' };
    }
    const isCertainlyUnpaid = !wasUnclear && !mayHaveSucceeded(error);
    if (isCertainlyUnpaid) deletePendingClaimMark(packetId);
    showClaimError(error);
    return { kind: 'failed' };
  }
}

/** Passes the new status of the red packet to the chat, which stores it in the message. */
function passRedPacketToChat(
  contactId: string,
  message: LocalMessage,
  packet: RedPacketAction,
  outcome: Exclude<RedPacketClaimOutcome, { kind: 'failed' }>,
): void {
  const isClaimedHere = outcome.kind === 'claimed';
  const updatedPacket: RedPacketAction = {
    ...packet,
    status: outcome.kind === 'expired' ? 'expired' : 'claimed',
    claimedAt: isClaimedHere ? outcome.claimedAt : undefined,
  };
  store.set(redPacketParamsAtom, {
    contactId,
    updatedOriginalMessage: { ...message, content: JSON.stringify(updatedPacket) },
    // If this field is set, the role reacts. So set it only after a claim on this device.
    redPacketAction: isClaimedHere ? updatedPacket : undefined,
  });
}

/**
 * Claims a red packet (a gift of money) that a role has sent, and passes the new status of the
 * packet to the chat. Never rejects. Resolves to false if the red packet can still be claimed.
 */
export async function redeemRedPacket(contactId: string, message: LocalMessage): Promise<boolean> {
  const packet = readRedPacket(message);
  if (!packet || redPacketIdsBeingClaimed.has(packet.id)) return false;
  const signal = getSessionSignal();
  trackRedPacketEvent('redeem_red_packet_click', packet);
  redPacketIdsBeingClaimed.add(packet.id);
  const outcome = await claimOnServer(packet.id).finally(() =>
    redPacketIdsBeingClaimed.delete(packet.id),
  );
  if (signal.aborted) return false;

  // Load the balance again even after a failure, because the claim may have succeeded without a
  // response.
  void queryClient.invalidateQueries({ queryKey: [queryKeys.assets] });
  if (outcome.kind === 'failed') return false;
  passRedPacketToChat(contactId, message, packet, outcome);
  // Delete the mark only after the chat has the result. If the app ends earlier, the next claim
  // needs the mark to find out that this claim has succeeded.
  deletePendingClaimMark(packet.id);
  if (outcome.kind !== 'claimed') {
    const toastOptions = { id: 'red-packet-claim', duration: 3000 };
    toast.error(i18n.t(CLAIM_REFUSED_TEXTS[outcome.kind]), toastOptions);
  }
  return true;
}

import { claimRedPacket } from '@/ai/red-packets';
import { getServerError, mayServerHaveProcessedRequest, showErrorToast } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { atomStore, redPacketParamsAtom } from '@/core/state';
import type { LocalMessage, RedPacketMessageContent } from '@/model';
import { MODAL_TOAST_PROVIDER_KEY, toast } from '@/platform/toast';
import { readRedPacket } from './readRedPacket';
import { trackRedPacketEvent } from './trackRedPacketEvent';
import { clearPendingClaim, hasPendingClaim, markClaimAsPending } from './pendingRedPacketClaims';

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
  /**
   * The request has failed, so the user can try again. If the server has paid out the money
   * nevertheless, the next claim finds this out.
   */
  | { kind: 'failed'; error?: unknown };

/**
 * Claims a red packet (a gift of money) on the server. Never rejects.
 *
 * Before the request, stores a mark that the result is unknown. If the response is lost, the mark
 * shows the next attempt that the money may already be paid. So the caller must keep the mark after
 * the result "failed", and otherwise delete it when the chat has stored the result.
 */
async function claimRedPacketOnServer(packetId: string): Promise<RedPacketClaimOutcome> {
  const hasUnconfirmedClaim = await hasPendingClaim(packetId);
  if (!hasUnconfirmedClaim) await markClaimAsPending(packetId);
  try {
    const response = await claimRedPacket({ recordId: packetId });
    return response?.claimedAt
      ? { kind: 'claimed', claimedAt: response.claimedAt }
      : { kind: 'failed' };
  } catch (error) {
    const { code } = getServerError(error);
    if (code === RED_PACKET_EXPIRED_ERROR_CODE) return { kind: 'expired' };
    if (code === RED_PACKET_CLAIMED_ERROR_CODE) {
      // The red packet was already claimed: either by an earlier attempt on this device whose
      // response was lost, or on another device.
      return hasUnconfirmedClaim
        ? { kind: 'claimed', claimedAt: new Date(getServerTime()).toISOString() }
        : { kind: 'claimedElsewhere' };
    }
    // The mark means that the result of the claim is unknown. Delete the mark if the server has
    // certainly not paid.
    const isCertainlyUnpaid = !hasUnconfirmedClaim && !mayServerHaveProcessedRequest(error);
    if (isCertainlyUnpaid) clearPendingClaim(packetId);
    return { kind: 'failed', error };
  }
}

/** Passes the new status of the red packet to the chat, which stores it in the message. */
function updateRedPacketInChat(
  contactId: string,
  message: LocalMessage,
  packet: RedPacketMessageContent,
  outcome: Exclude<RedPacketClaimOutcome, { kind: 'failed' }>,
): void {
  const isClaimedHere = outcome.kind === 'claimed';
  const updatedPacket: RedPacketMessageContent = {
    ...packet,
    status: outcome.kind === 'expired' ? 'expired' : 'claimed',
    claimedAt: isClaimedHere ? outcome.claimedAt : undefined,
  };
  atomStore.set(redPacketParamsAtom, {
    contactId,
    updatedOriginalMessage: { ...message, content: JSON.stringify(updatedPacket) },
    // Set this field only if the user has claimed the red packet on this device. The chat then
    // posts a message about the claim, and the role replies.
    redPacketAction: isClaimedHere ? updatedPacket : undefined,
  });
}

/** Shows why the user has not received the money. Shows nothing after a successful claim. */
function showClaimProblem(outcome: RedPacketClaimOutcome): void {
  const toastOptions = { id: 'red-packet-claim', duration: 3000 };
  switch (outcome.kind) {
    case 'claimed':
      break;
    case 'claimedElsewhere':
      toast.error(i18n.t('红包已领取'), toastOptions);
      break;
    case 'expired':
      toast.error(i18n.t('手慢了，红包已过期'), toastOptions);
      break;
    case 'failed': {
      // The red packet's modal stays open, so show the toast inside the modal.
      const host = { providerKey: MODAL_TOAST_PROVIDER_KEY };
      showErrorToast(outcome.error, i18n.t('领取失败，请稍后重试'), host);
    }
  }
}

/**
 * Claims a red packet (a gift of money) that a role has sent, and updates the red packet in the
 * chat. Never rejects. If the claim fails, shows a toast and resolves to false, so that the user
 * can try again.
 */
export async function redeemRedPacket(contactId: string, message: LocalMessage): Promise<boolean> {
  const packet = readRedPacket(message);
  if (!packet || redPacketIdsBeingClaimed.has(packet.id)) return false;
  const signal = getSessionSignal();
  trackRedPacketEvent('redeem_red_packet_click', packet);
  redPacketIdsBeingClaimed.add(packet.id);
  const outcome = await claimRedPacketOnServer(packet.id).finally(() =>
    redPacketIdsBeingClaimed.delete(packet.id),
  );
  if (signal.aborted) return false;

  // Load the balance again even after a failure, because the claim may have succeeded without a
  // response.
  void queryClient.invalidateQueries({ queryKey: [queryKeys.assets] });
  if (outcome.kind !== 'failed') {
    updateRedPacketInChat(contactId, message, packet, outcome);
    // Delete the mark only after the chat has the result. If the app closed in between, the next
    // claim would not find out that this claim has succeeded.
    clearPendingClaim(packet.id);
  }
  showClaimProblem(outcome);
  return outcome.kind !== 'failed';
}

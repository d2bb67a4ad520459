import { claimRedPacket } from '@/ai/red-packets';
import { getServerError, mayServerHaveProcessedRequest, showErrorToast } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { atomStore, redPacketParamsAtom } from '@/core/state';
import type { LocalMessage, RedPacketMessageContent } from '@/model';
import { MODAL_TOAST_PROVIDER_KEY, toast } from '@/platform/toast';
import { getRedPacketContent } from './getRedPacketContent';
import { trackRedPacketEvent } from './trackRedPacketEvent';
import {
  clearUnconfirmedClaim,
  hasUnconfirmedClaim,
  markClaimAsUnconfirmed,
} from './unclearRedPacketClaims';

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
  /** The server has not paid out the money, so the user can try again. */
  | { kind: 'failed'; error: unknown }
  /**
   * The server may have paid out the money. If the next claim fails because the red packet was
   * already claimed, the app treats the earlier claim as successful.
   */
  | { kind: 'unclear'; error?: unknown };

/**
 * Claims a red packet (a gift of money) on the server. Never rejects. `isRetryOfUnclearClaim` says
 * whether the result of an earlier claim on this device is unknown.
 */
async function claimRedPacketOnServer(
  packetId: string,
  isRetryOfUnclearClaim: boolean,
): Promise<RedPacketClaimOutcome> {
  try {
    const response = await claimRedPacket({ recordId: packetId });
    return response?.claimedAt
      ? { kind: 'claimed', claimedAt: response.claimedAt }
      : { kind: 'unclear' };
  } catch (error) {
    const { code } = getServerError(error);
    if (code === RED_PACKET_EXPIRED_ERROR_CODE) return { kind: 'expired' };
    if (code === RED_PACKET_CLAIMED_ERROR_CODE) {
      return isRetryOfUnclearClaim
        ? { kind: 'claimed', claimedAt: new Date(getServerTime()).toISOString() }
        : { kind: 'claimedElsewhere' };
    }
    const isUnclear = isRetryOfUnclearClaim || mayServerHaveProcessedRequest(error);
    return { kind: isUnclear ? 'unclear' : 'failed', error };
  }
}

/**
 * Updates the red packet, even if the chat is not open. The chat session stores the update before
 * this function returns, so a later crash does not lose the update.
 */
function updateRedPacketInChat(
  contactId: string,
  message: LocalMessage,
  packet: RedPacketMessageContent,
  outcome: Extract<RedPacketClaimOutcome, { kind: 'claimed' | 'claimedElsewhere' | 'expired' }>,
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
    case 'failed':
    case 'unclear': {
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
  const packet = getRedPacketContent(message);
  if (!packet || redPacketIdsBeingClaimed.has(packet.id)) return false;
  const signal = getSessionSignal();
  trackRedPacketEvent('redeem_red_packet_click', packet);
  redPacketIdsBeingClaimed.add(packet.id);
  try {
    // Mark the claim as unconfirmed until the chat contains its result. If the app is closed before
    // that, the next claim counts as a retry, because the server may already have paid out the
    // money.
    const isRetryOfUnclearClaim = await hasUnconfirmedClaim(packet.id);
    if (!isRetryOfUnclearClaim) await markClaimAsUnconfirmed(packet.id);
    const outcome = await claimRedPacketOnServer(packet.id, isRetryOfUnclearClaim);
    if (signal.aborted) return false;

    // Load the balance again even after a failure, because the claim may have succeeded without a
    // response.
    void queryClient.invalidateQueries({ queryKey: [queryKeys.assets] });
    const isSettled = outcome.kind !== 'failed' && outcome.kind !== 'unclear';
    if (isSettled) updateRedPacketInChat(contactId, message, packet, outcome);
    if (outcome.kind !== 'unclear') clearUnconfirmedClaim(packet.id);
    showClaimProblem(outcome);
    return isSettled;
  } finally {
    redPacketIdsBeingClaimed.delete(packet.id);
  }
}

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
import { deleteUnclearClaimMark, markClaimAsUnclear } from './unclearClaims';

const ALREADY_CLAIMED_ERROR_CODE = 2602;
const EXPIRED_ERROR_CODE = 2606;

/**
 * The ids of the red packets that are being claimed. Stored outside of the components, because a
 * claim continues when the user leaves the chat.
 */
const packetIdsBeingClaimed = new Set<string>();

type RedPacketClaimOutcome =
  /** The user has received the money from a claim on this device. */
  | { kind: 'claimed'; claimedAt: string }
  /** The user has already claimed the red packet on another device. */
  | { kind: 'claimedElsewhere' }
  | { kind: 'expired' }
  /** The user can try again. */
  | { kind: 'failed' };

const MISSED_PACKET_TEXTS = { expired: '手慢了，红包已过期', claimedElsewhere: '红包已领取' };

const showClaimError = (error?: unknown): void =>
  showErrorToast(error, i18n.t('领取失败，请稍后重试'), { providerKey: MODAL_TOAST_PROVIDER_KEY });

/** Claims a red packet on the server. Never rejects: shows a toast after an unexpected error. */
async function claimOnServer(packetId: string): Promise<RedPacketClaimOutcome> {
  // Mark the result of the claim as unknown. The mark stays until the chat has the result (see
  // `redeemRedPacket`), or until it is certain that the server has not paid out the red packet.
  const wasUnclear = await markClaimAsUnclear(packetId);
  try {
    const response = await claimRedPacket({ recordId: packetId });
    if (response?.claimedAt) return { kind: 'claimed', claimedAt: response.claimedAt };
    // The server may have paid out the red packet, so keep the mark that the result is unknown.
    showClaimError();
    return { kind: 'failed' };
  } catch (error) {
    const { code } = getServerError(error);
    if (code === EXPIRED_ERROR_CODE) return { kind: 'expired' };
    if (code === ALREADY_CLAIMED_ERROR_CODE) {
      // The red packet was already claimed. If the result of an earlier claim on this device was
      // unknown, that claim has succeeded. Otherwise, the user has claimed the red packet on
      // another device.
      return wasUnclear
        ? { kind: 'claimed', claimedAt: new Date(getServerTime()).toISOString() }
        : { kind: 'claimedElsewhere' };
    }
    const isCertainlyUnpaid = !wasUnclear && !mayHaveSucceeded(error);
    if (isCertainlyUnpaid) deleteUnclearClaimMark(packetId);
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
    // The role reacts only to a claim on this device.
    redPacketAction: isClaimedHere ? updatedPacket : undefined,
  });
}

/**
 * Claims the red packet (a gift of money) in a role's message, and passes the new status of the
 * packet to the chat. Never rejects. Resolves to false if the red packet can still be claimed.
 */
export async function redeemRedPacket(contactId: string, message: LocalMessage): Promise<boolean> {
  const packet = readRedPacket(message);
  if (!packet || packetIdsBeingClaimed.has(packet.id)) return false;
  const signal = getSessionSignal();
  trackRedPacketEvent('redeem_red_packet_click', packet);
  packetIdsBeingClaimed.add(packet.id);
  const outcome = await claimOnServer(packet.id).finally(() =>
    packetIdsBeingClaimed.delete(packet.id),
  );
  if (signal.aborted) return false;

  // Load the balance again even after a failure, because the claim may have succeeded without a
  // response.
  void queryClient.invalidateQueries({ queryKey: [queryKeys.assets] });
  if (outcome.kind === 'failed') return false;
  passRedPacketToChat(contactId, message, packet, outcome);
  // Delete the mark of this claim only after passing the result to the chat. If the app ends
  // earlier, the next claim needs the mark.
  deleteUnclearClaimMark(packet.id);
  if (outcome.kind !== 'claimed') {
    const toastOptions = { id: 'red-packet-claim', duration: 3000 };
    toast.error(i18n.t(MISSED_PACKET_TEXTS[outcome.kind]), toastOptions);
  }
  return true;
}

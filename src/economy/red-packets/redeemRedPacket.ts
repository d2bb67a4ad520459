import { showErrorToast } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { atomStore, redPacketParamsAtom } from '@/core/state';
import type { LocalMessage, RedPacketMessageContent } from '@/model';
import { MODAL_TOAST_PROVIDER_KEY, toast } from '@/platform/toast';
import { claimRedPacketOnServer, forgetRedPacketClaim } from './claimRedPacketOnServer';
import { getRedPacketContent } from './getRedPacketContent';
import { trackRedPacketEvent } from './trackRedPacketEvent';

/**
 * The ids of the red packets that are being claimed. Stored outside of the components, because a
 * claim continues when the user leaves the chat.
 */
const redPacketIdsBeingClaimed = new Set<string>();

/**
 * Updates the red packet, even if the chat is not open. The chat session listens to
 * `redPacketParamsAtom`, and stores the update before this function returns.
 */
function updateRedPacketInChat(
  contactId: string,
  message: LocalMessage,
  packet: RedPacketMessageContent,
  { shouldRoleReply }: { shouldRoleReply: boolean },
): void {
  atomStore.set(redPacketParamsAtom, {
    contactId,
    updatedOriginalMessage: { ...message, content: JSON.stringify(packet) },
    redPacketAction: shouldRoleReply ? packet : undefined,
  });
  forgetRedPacketClaim(packet.id);
}

/**
 * Claims a red packet (a gift of money) that a role has sent, updates the red packet in the chat,
 * and shows any problem in a toast. Never rejects. Resolves to false if the user can try again.
 */
export async function redeemRedPacket(contactId: string, message: LocalMessage): Promise<boolean> {
  const packet = getRedPacketContent(message);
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

  const toastOptions = { id: 'red-packet-claim', duration: 3000 };
  switch (outcome.kind) {
    case 'claimed': {
      const { claimedAt } = outcome;
      const claimedPacket = { ...packet, status: 'claimed', claimedAt } as const;
      updateRedPacketInChat(contactId, message, claimedPacket, { shouldRoleReply: true });
      return true;
    }
    case 'claimedElsewhere': {
      const claimedPacket = { ...packet, status: 'claimed' } as const;
      updateRedPacketInChat(contactId, message, claimedPacket, { shouldRoleReply: false });
      toast.error(i18n.t('红包已领取'), toastOptions);
      return true;
    }
    case 'expired': {
      const expiredPacket = { ...packet, status: 'expired' } as const;
      updateRedPacketInChat(contactId, message, expiredPacket, { shouldRoleReply: false });
      toast.error(i18n.t('手慢了，红包已过期'), toastOptions);
      return true;
    }
    case 'failed': {
      // The red packet's modal stays open, so show the toast inside the modal.
      const host = { providerKey: MODAL_TOAST_PROVIDER_KEY };
      showErrorToast(outcome.error, i18n.t('领取失败，请稍后重试'), host);
      return false;
    }
  }
}

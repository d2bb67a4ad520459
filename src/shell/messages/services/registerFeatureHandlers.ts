import { cancelBlockedFlows } from '@/ai';
import { preloadNewestMessages } from '@/chat';
import { clearBackgroundMessageInterval } from '@/chat/background';
import { removeAllCallsWithoutMemory } from '@/chat/session/posting/unsummarizedCalls';
import { resetLegacyCustomBubbleStyleCache } from '@/chat/style/legacyBubbleStyle';
import { deletePendingOrdersOfUser } from '@/gift-shop/purchase/pendingOrders';
import { deleteDraftImage } from '@/moments/store/momentImages';
import { deleteLastPostCopy } from '@/moments/store/lastPost';
import { setNewestMessagesLoader } from '@/roles';
import { registerSessionEndHandlers } from '@/session';

/**
 * Registers functions of the features that `src/roles` and `src/session` call, because these
 * folders do not import the features. Call this before the user can open a screen of the features,
 * because the functions delete data that is created there.
 */
export function registerFeatureHandlers(): void {
  setNewestMessagesLoader(preloadNewestMessages);
  registerSessionEndHandlers({
    deleteBubbleStyles: resetLegacyCustomBubbleStyleCache,
    stopBackgroundMessages: clearBackgroundMessageInterval,
    cancelBlockedFlows,
    deleteDraftImage,
    deleteLastPost: deleteLastPostCopy,
    deletePendingCalls: removeAllCallsWithoutMemory,
    deleteGiftOrders: deletePendingOrdersOfUser,
  });
}

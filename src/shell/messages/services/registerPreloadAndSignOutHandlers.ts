import { cancelMessagesFromAllBlockedRoles, cancelMessagesFromBlockedRole } from '@/ai';
import { preloadNewestMessages } from '@/chat';
import { clearBackgroundMessageInterval } from '@/chat/background';
import { deletePendingCallMemoriesOfUser } from '@/chat/session/posting/pendingCallMemories';
import { resetLegacyCustomBubbleStyleCache } from '@/chat/style/legacyBubbleStyle';
import { deletePendingOrdersOfUser } from '@/gift-shop/purchase/pendingOrders';
import { deleteDraftImage } from '@/moments/store/momentImages';
import { deleteLatestMomentBackup } from '@/moments/store/latestMomentBackup';
import { setNewestMessagesLoader } from '@/roles';
import { registerSessionEndHandlers } from '@/session';

/**
 * Registers functions for `src/roles` and `src/session`, which must not import the features. Call
 * this before the user can open a feature. Otherwise, a sign-out would leave data of the feature on
 * the device.
 */
export function registerPreloadAndSignOutHandlers(): void {
  setNewestMessagesLoader(preloadNewestMessages);
  registerSessionEndHandlers({
    deleteBubbleStyles: resetLegacyCustomBubbleStyleCache,
    stopBackgroundMessages: clearBackgroundMessageInterval,
    cancelMessagesFromBlockedRole,
    cancelMessagesFromAllBlockedRoles,
    deleteDraftImage,
    deleteLastPost: deleteLatestMomentBackup,
    deletePendingCalls: deletePendingCallMemoriesOfUser,
    deleteGiftOrders: deletePendingOrdersOfUser,
  });
}

import { cancelMessagesFromBlockedRoles } from '@/ai';
import { preloadNewestMessages } from '@/chat';
import { clearBackgroundMessageInterval } from '@/chat/background';
import { deleteUnsummarizedCallsOfUser } from '@/chat/session/posting/unsummarizedCalls';
import { resetLegacyCustomBubbleStyleCache } from '@/chat/style/legacyBubbleStyle';
import { deletePendingOrdersOfUser } from '@/gift-shop/purchase/pendingOrders';
import { deleteDraftImage } from '@/moments/store/momentImages';
import { deleteLatestMomentBackup } from '@/moments/store/latestMomentBackup';
import { setNewestMessagesLoader } from '@/roles';
import { registerSessionEndHandlers } from '@/session';

/**
 * Registers the function that preloads a chat's messages, and the functions that clean up features,
 * such as the gift shop, when the user signs out. `src/roles` and `src/session` call these
 * functions, but must not import the features. Call this before the user can open a feature.
 * Otherwise, a sign-out would leave data of the feature on the device.
 */
export function registerPreloadAndSignOutHandlers(): void {
  setNewestMessagesLoader(preloadNewestMessages);
  registerSessionEndHandlers({
    deleteBubbleStyles: resetLegacyCustomBubbleStyleCache,
    stopBackgroundMessages: clearBackgroundMessageInterval,
    cancelMessagesFromBlockedRoles,
    deleteDraftImage,
    deleteLastPost: deleteLatestMomentBackup,
    deletePendingCalls: deleteUnsummarizedCallsOfUser,
    deleteGiftOrders: deletePendingOrdersOfUser,
  });
}

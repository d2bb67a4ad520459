import { cancelBlockedFlows } from '@/ai';
import { preloadFirstPage } from '@/chat';
import { clearBackgroundMessageInterval } from '@/chat/background';
import { removeCallsOfUser } from '@/chat/session/posting/callsWithoutMemory';
import { resetLegacyCustomBubbleStyleCache } from '@/chat/style/legacyBubbleStyle';
import { deletePendingOrdersOfUser } from '@/gift-shop/purchase/pendingOrders';
import { deleteDraftImage } from '@/moments/store/momentImages';
import { deleteLastPostCopy } from '@/moments/store/lastPost';
import { setFirstPageReader } from '@/roles';
import { registerSessionEndHandlers } from '@/session';

/*
 * Registers functions of the features that `src/roles` and `src/session` call, because these
 * folders do not import the features. Runs once, when this file is imported. Browsers load this
 * file together with the chat screen, and before all other screens of the features. So the
 * functions are registered before the user can create any data that they delete.
 */

setFirstPageReader(preloadFirstPage);

registerSessionEndHandlers({
  deleteBubbleStyles: resetLegacyCustomBubbleStyleCache,
  stopBackgroundMessages: clearBackgroundMessageInterval,
  cancelBlockedFlows,
  deleteDraftImage,
  deleteLastPost: deleteLastPostCopy,
  deletePendingCalls: removeCallsOfUser,
  deleteGiftOrders: deletePendingOrdersOfUser,
});

import { createAtomResetOnSignOut } from '@/core/state';

/**
 * While this is true, the list of chats hides chats whose previews are still loading, because their
 * order is unknown. Becomes false after the first attempt to fetch the previews, even if it fails.
 */
export const areFirstChatPreviewsLoadingAtom = createAtomResetOnSignOut(true);

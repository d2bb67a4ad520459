import { createAtomResetOnSignOut } from '@/core/state';

/**
 * Whether the chat list is still waiting for previews from the server. In the meantime, the list
 * hides chats that are new on this device, because their order is unknown. False after the first
 * attempt to fetch the previews, even if it fails.
 */
export const areFirstChatPreviewsLoadingAtom = createAtomResetOnSignOut(true);

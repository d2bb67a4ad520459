import { accountAtom } from '@/core/state';

/**
 * Whether the list of chats is still waiting for previews from the server. As long as it waits, the
 * order of chats that are new on this device is unknown. False after the first attempt to fetch the
 * previews, even if it fails.
 */
export const arePreviewsPendingAtom = accountAtom(true);

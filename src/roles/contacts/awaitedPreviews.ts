import { accountAtom } from '@/core/state';

/**
 * Whether the server may yet say what was said last in chats that this device has never heard of.
 * Until it has answered, or could not be asked, nobody knows their places in the list.
 */
export const arePreviewsAwaitedAtom = accountAtom(true);

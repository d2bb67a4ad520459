import { createPersistedAtom } from './createPersistedAtom';
import { STORAGE_KEYS } from './storageKeys';

/** A new style of the chat bubbles on which the role (the AI character) has not commented yet. */
export interface PendingBubbleChange {
  contactId: string;
  name: string;
  description?: string;
}

export const pendingBubbleChangeAtom = createPersistedAtom<PendingBubbleChange | null>(
  STORAGE_KEYS.PENDING_BUBBLE_CHANGE,
  null,
);

import { createPersistedAtom } from './createPersistedAtom';
import { STORAGE_KEYS } from './storageKeys';

/** A chat's new bubble style, which the role (the AI character) has not commented on yet. */
export interface PendingBubbleChange {
  contactId: string;
  name: string;
  description?: string;
}

export const pendingBubbleChangeAtom = createPersistedAtom<PendingBubbleChange | null>(
  STORAGE_KEYS.PENDING_BUBBLE_CHANGE,
  null,
);

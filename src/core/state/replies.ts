import { persistedAtom } from './persistedAtom';
import { STORAGE_KEYS } from './storageKeys';

/** A new bubble style of a role's chat, which the role has yet to say something about. */
export interface PendingBubbleChange {
  contactId: string;
  name: string;
  description?: string;
}

export const pendingBubbleChangeAtom = persistedAtom<PendingBubbleChange | null>(
  STORAGE_KEYS.PENDING_BUBBLE_CHANGE,
  null,
);

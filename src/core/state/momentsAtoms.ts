import type { MomentAudienceMember, MomentDraft, MomentItem, MomentsNotification } from '@/model';
import { createAtomResetOnSignOut } from './accountState';
import { createPersistedAtom } from './createPersistedAtom';
import { STORAGE_KEYS } from './storageKeys';

/*
 * The state of the moments, which are posts in a feed that the user shares with the roles. Signing
 * out resets everything except the cover images.
 */

export const momentsAtom = createPersistedAtom<MomentItem[]>(STORAGE_KEYS.MOMENTS, []);
export const momentDraftAtom = createPersistedAtom<MomentDraft | null>(
  STORAGE_KEYS.MOMENT_DRAFT,
  null,
);
/**
 * New posts, likes and comments by roles (AI characters). The user sees the likes and comments as a
 * list of notifications, and only the number of new posts.
 */
export const momentsNotificationsAtom = createPersistedAtom<MomentsNotification[]>(
  STORAGE_KEYS.MOMENTS_NOTIFICATIONS,
  [],
);
/** When the user last saw the feed. Newer posts count as unread. */
export const momentsLastSeenAtom = createPersistedAtom<number | null>(
  STORAGE_KEYS.MOMENTS_LAST_SEEN,
  null,
);
/** When the user last saw the notifications. Newer likes and comments count as unread. */
export const momentsInteractionLastSeenAtom = createPersistedAtom<number | null>(
  STORAGE_KEYS.MOMENTS_INTERACTION_LAST_SEEN,
  null,
);
/** The file names of the cover images of the personal feeds, by the id of the user or role. */
export const personalFeedCoverAtom = createPersistedAtom<Record<string, string>>(
  STORAGE_KEYS.PERSONAL_FEED_COVER,
  {},
);

// The atoms below are kept only in memory.

/** The friends that the user has selected in the sheet that limits who can see a post. */
export const tempSelectedFriendsAtom = createAtomResetOnSignOut<MomentAudienceMember[]>([]);
/** Whether the feed must scroll to the top the next time it is visible, to show a new post. */
export const shouldScrollMomentsToTopAtom = createAtomResetOnSignOut(false);

import { readStoredJson, SyncStorage } from '@/core/state';
import type { FeatureUseFrequency } from '@/model';
import { createId } from '@/platform/ids';
import { AI_BEHAVIOR_CONFIG } from '../../prompt/behaviorConfig';
import { incrementActionCount, isRateLimited } from '../limits/dailyLimits';

const { DRAFT_POOL } = AI_BEHAVIOR_CONFIG;
const DRAFT_TTL_MS = DRAFT_POOL.EXPIRY_HOURS * 60 * 60 * 1000;

/** A draft of a moment (a post in the feed), which the role may publish later. */
interface StoredMomentDraft {
  id: string;
  content: string;
  /** How much the role wants to share the post, from 0 to 10. */
  share_worthy: number;
  created_at: number;
  contact_id: string;
}

export interface MomentDraftPool {
  /** The unpublished drafts, oldest first. */
  drafts: StoredMomentDraft[];
  last_published_at?: number;
}

const getStorageKey = (contactId: string) => `moment_draft_pool_${contactId}`;

export function getDraftPool(contactId: string): MomentDraftPool {
  const pool = readStoredJson<MomentDraftPool | null>(getStorageKey(contactId), null);
  return Array.isArray(pool?.drafts) ? pool : { drafts: [] };
}

/** Deletes the drafts of a role. Call this when the role is deleted. */
export const cleanupDraftPoolData = (contactId: string): void =>
  SyncStorage.removeItem(getStorageKey(contactId));

const saveMomentDrafts = (contactId: string, pool: MomentDraftPool): void =>
  SyncStorage.trySetItem(getStorageKey(contactId), JSON.stringify(pool));

const findHighestScoredDraft = (
  drafts: readonly StoredMomentDraft[],
): StoredMomentDraft | undefined =>
  drafts.reduce<StoredMomentDraft | undefined>(
    (best, draft) => (best && best.share_worthy >= draft.share_worthy ? best : draft),
    undefined,
  );

/**
 * Returns the draft that the role posts now, if any. A very good new draft is posted immediately,
 * and other drafts only when the list is full.
 */
function chooseDraftToPublish(
  drafts: readonly StoredMomentDraft[],
  draft: StoredMomentDraft,
  frequency: FeatureUseFrequency,
): StoredMomentDraft | undefined {
  const postsOften = frequency === 'always';
  const directScore = postsOften
    ? DRAFT_POOL.DIRECT_PUBLISH_SCORE_ALWAYS
    : DRAFT_POOL.DIRECT_PUBLISH_SCORE;
  if (draft.share_worthy >= directScore) return draft;
  const best =
    drafts.length >= DRAFT_POOL.MAX_CAPACITY ? findHighestScoredDraft(drafts) : undefined;
  const minScore = postsOften ? DRAFT_POOL.MIN_PUBLISH_SCORE_ALWAYS : DRAFT_POOL.MIN_PUBLISH_SCORE;
  return best && best.share_worthy >= minScore ? best : undefined;
}

/**
 * Adds a draft of a moment (a post in the feed) to the role's drafts. If the role should now
 * publish this draft or an earlier one, returns that draft and deletes all stored drafts.
 */
export function addDraft(
  contactId: string,
  content: string,
  shareWorthy: number,
  frequency: FeatureUseFrequency = 'sometimes',
): StoredMomentDraft | undefined {
  if (frequency === 'never') return undefined;
  const now = Date.now();
  const pool = getDraftPool(contactId);
  const draft: StoredMomentDraft = {
    id: createId(),
    content,
    share_worthy: shareWorthy,
    created_at: now,
    contact_id: contactId,
  };
  const drafts = [...pool.drafts.filter((one) => now - one.created_at < DRAFT_TTL_MS), draft];

  const isLimited = isRateLimited(contactId, 'wx_post');
  const draftToPublish = isLimited ? undefined : chooseDraftToPublish(drafts, draft, frequency);
  if (draftToPublish) {
    saveMomentDrafts(contactId, { drafts: [], last_published_at: now });
    incrementActionCount(contactId, 'wx_post');
    return draftToPublish;
  }
  // If the role has reached its daily limit of posts, keep the newest drafts for later. Otherwise,
  // a full list contains no draft that is good enough to publish, so delete the oldest draft.
  const isFull = drafts.length >= DRAFT_POOL.MAX_CAPACITY;
  const remainingDrafts = isLimited
    ? drafts.slice(-DRAFT_POOL.MAX_CAPACITY)
    : drafts.slice(isFull ? 1 : 0);
  saveMomentDrafts(contactId, { ...pool, drafts: remainingDrafts });
  return undefined;
}

import { getServerTime } from '@/core/api/serverTime';
import { readStoredJson, SyncStorage } from '@/core/state';
import type { MomentItem } from '@/model';
import { AI_BEHAVIOR_CONFIG } from '../../prompt/behaviorConfig';
import type { PendingMomentEvent } from '../../prompt/pendingMomentEvents';

/*
 * Finds the user's recent actions in the moments feed (a feed of posts) to which a role has not
 * reacted yet. The role's prompts mention such an action until the role has returned its reactions.
 */

const MAX_EVENT_AGE_MS = AI_BEHAVIOR_CONFIG.MOMENT_RECENT_DAYS * 24 * 60 * 60 * 1000;
const MAX_EVENTS_PER_PROMPT = 5;
const MAX_PROCESSED_EVENT_KEYS = 100;

const getStorageKey = (contactId: string) => `pending_events_processed_${contactId}`;

const readProcessedEventKeys = (contactId: string) =>
  readStoredJson<string[]>(getStorageKey(contactId), []);

/**
 * Returns an id for the user's action in the moments feed. The app stores the ids of processed
 * actions, so that no prompt mentions an action again.
 */
export function getIdOfUserPostLikeOrComment(
  { type, momentId, commentId }: PendingMomentEvent,
  profileId: string,
): string {
  if (type === 'new_moment') return `moment_${momentId}`;
  return type === 'moment_like'
    ? `like_${momentId}_${profileId}`
    : `comment_${momentId}_${commentId}`;
}

function findUnansweredPostsLikesAndComments(
  { id, userId, content, createdAt, likes = [], comments = [] }: MomentItem,
  profileId: string,
  contactId: string,
): PendingMomentEvent[] {
  const momentInfo = { momentId: id, momentContent: content };
  const roleComments = comments.filter((comment) => comment.userId === contactId);
  if (userId === profileId) {
    const hasReacted = likes.includes(contactId) || roleComments.length > 0;
    return hasReacted ? [] : [{ ...momentInfo, type: 'new_moment', timestamp: createdAt }];
  }
  if (userId !== contactId) return [];
  const like = { ...momentInfo, type: 'moment_like', timestamp: createdAt } as const;
  return [
    ...(likes.includes(profileId) ? [like] : []),
    ...comments
      .filter((comment) => comment.userId === profileId)
      .filter((comment) => !roleComments.some((answer) => answer.createdAt > comment.createdAt))
      .map((comment) => ({
        ...momentInfo,
        type: 'moment_comment' as const,
        commentContent: comment.content,
        commentId: comment.id,
        timestamp: comment.createdAt,
      })),
  ];
}

/**
 * Returns the user's new posts, likes and comments to which the role has not reacted yet, oldest
 * first. The role's next prompt asks for reactions to the posts and comments.
 */
export function detectPendingEvents(
  moments: readonly MomentItem[],
  profileId: string,
  contactId: string,
): PendingMomentEvent[] {
  const processed = new Set(readProcessedEventKeys(contactId));
  const cutOff = getServerTime() - MAX_EVENT_AGE_MS;
  return moments
    .filter(({ createdAt }) => createdAt >= cutOff)
    .flatMap((moment) => findUnansweredPostsLikesAndComments(moment, profileId, contactId))
    .filter((event) => !processed.has(getIdOfUserPostLikeOrComment(event, profileId)))
    .sort((a, b) => (a.timestamp ?? 0) - (b.timestamp ?? 0))
    .slice(0, MAX_EVENTS_PER_PROMPT);
}

/**
 * Records the user's actions in the moments feed as processed, so that later prompts do not mention
 * them. Keep this function synchronous. With an `await`, two simultaneous replies could overwrite
 * each other's changes.
 */
export function markEventsProcessed(contactId: string, keys: readonly string[]): void {
  const all = [...new Set([...readProcessedEventKeys(contactId), ...keys])];
  SyncStorage.note(getStorageKey(contactId), JSON.stringify(all.slice(-MAX_PROCESSED_EVENT_KEYS)));
}

/** Deletes the list of processed events of a role. Call this when the role is deleted. */
export const cleanupPendingEventsData = (contactId: string): void =>
  SyncStorage.removeItem(getStorageKey(contactId));

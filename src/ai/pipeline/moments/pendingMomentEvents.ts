import { getServerTime } from '@/core/api/serverTime';
import { readStoredJson, SyncStorage } from '@/core/state';
import type { MomentItem } from '@/model';
import { AI_BEHAVIOR_CONFIG } from '../../prompt/behaviorConfig';
import type { PendingMomentEvent } from '../../prompt/pendingMomentEvents';

/*
 * An event is a post, like or comment of the user in the moments feed (a feed of posts). Events to
 * which a role has not reacted yet are pending, and the role's prompts mention them. When the role
 * has reacted, the app stores the keys of the events, so that no prompt mentions them again.
 */

/** Prompts contain only recent posts, so events about older posts are ignored. */
const MAX_POST_AGE_MS = AI_BEHAVIOR_CONFIG.MOMENT_RECENT_DAYS * 24 * 60 * 60 * 1000;
const MAX_EVENTS_PER_PROMPT = 5;
const MAX_PROCESSED_EVENT_KEYS = 100;

const getStorageKey = (contactId: string) => `pending_events_processed_${contactId}`;

const readProcessedEventKeys = (contactId: string) =>
  readStoredJson<string[]>(getStorageKey(contactId), []);

export function getMomentEventKey(
  { type, momentId, commentId }: PendingMomentEvent,
  profileId: string,
): string {
  switch (type) {
    case 'new_moment':
      return `moment_${momentId}`;
    case 'moment_like':
      return `like_${momentId}_${profileId}`;
    case 'moment_comment':
      return `comment_${momentId}_${commentId}`;
  }
}

/**
 * Returns the events about one post to which the role has not reacted in the feed. Each comment of
 * the role counts as a reaction to all earlier comments of the user.
 */
function findUnansweredEvents(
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

/** Returns the pending events for the role's next prompt, oldest first. */
export function detectPendingEvents(
  moments: readonly MomentItem[],
  profileId: string,
  contactId: string,
): PendingMomentEvent[] {
  const processed = new Set(readProcessedEventKeys(contactId));
  const cutOff = getServerTime() - MAX_POST_AGE_MS;
  return moments
    .filter(({ createdAt }) => createdAt >= cutOff)
    .flatMap((moment) => findUnansweredEvents(moment, profileId, contactId))
    .filter((event) => !processed.has(getMomentEventKey(event, profileId)))
    .sort((a, b) => (a.timestamp ?? 0) - (b.timestamp ?? 0))
    .slice(0, MAX_EVENTS_PER_PROMPT);
}

/**
 * Stores the keys of events, so that later prompts do not mention these events. Keep this function
 * synchronous. With an `await`, two simultaneous replies could overwrite each other's changes.
 */
export function markEventsProcessed(contactId: string, keys: readonly string[]): void {
  const all = [...new Set([...readProcessedEventKeys(contactId), ...keys])];
  SyncStorage.note(getStorageKey(contactId), JSON.stringify(all.slice(-MAX_PROCESSED_EVENT_KEYS)));
}

export function markMomentEventsProcessed(
  contactId: string,
  profileId: string,
  events: readonly PendingMomentEvent[],
): void {
  const keys = events.map((event) => getMomentEventKey(event, profileId));
  if (keys.length > 0) markEventsProcessed(contactId, keys);
}

/** Deletes the list of events that a role has processed. Call this when the role is deleted. */
export const cleanupPendingEventsData = (contactId: string): void =>
  SyncStorage.removeItem(getStorageKey(contactId));

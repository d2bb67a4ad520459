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

/** Returns the event for a post of the user, unless the role has liked it or commented on it. */
function findEventsOfUserPost(
  { id, content, createdAt, likes = [], comments = [] }: MomentItem,
  contactId: string,
): PendingMomentEvent[] {
  const hasRoleReacted =
    likes.includes(contactId) || comments.some(({ userId }) => userId === contactId);
  if (hasRoleReacted) return [];
  return [{ type: 'new_moment', momentId: id, momentContent: content, timestamp: createdAt }];
}

/**
 * Returns the user's like and comments on a post of the role. Leaves out comments that are older
 * than the role's last comment, because the role has already answered them.
 */
function findEventsOfRolePost(
  { id, content, createdAt, likes = [], comments = [] }: MomentItem,
  profileId: string,
  contactId: string,
): PendingMomentEvent[] {
  const post = { momentId: id, momentContent: content };
  const events: PendingMomentEvent[] = [];
  // The time of a like is unknown, so use the time of the post.
  if (likes.includes(profileId))
    events.push({ ...post, type: 'moment_like', timestamp: createdAt });
  const answerTimes = comments
    .filter(({ userId }) => userId === contactId)
    .map((answer) => answer.createdAt);
  const lastAnswerTime = Math.max(...answerTimes);
  for (const comment of comments) {
    if (comment.userId !== profileId || comment.createdAt < lastAnswerTime) continue;
    events.push({
      ...post,
      type: 'moment_comment',
      commentContent: comment.content,
      commentId: comment.id,
      timestamp: comment.createdAt,
    });
  }
  return events;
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
    .flatMap((moment) => {
      if (moment.userId === profileId) return findEventsOfUserPost(moment, contactId);
      if (moment.userId === contactId) return findEventsOfRolePost(moment, profileId, contactId);
      return [];
    })
    .filter((event) => !processed.has(getMomentEventKey(event, profileId)))
    .sort((a, b) => (a.timestamp ?? 0) - (b.timestamp ?? 0))
    .slice(0, MAX_EVENTS_PER_PROMPT);
}

/**
 * Stores the keys of events, so that later prompts do not mention these events. Keep this function
 * synchronous. With an `await`, two simultaneous replies could overwrite each other's changes.
 */
export function markEventsProcessed(contactId: string, keys: readonly string[]): void {
  if (keys.length === 0) return;
  const all = [...new Set([...readProcessedEventKeys(contactId), ...keys])];
  SyncStorage.trySetItem(
    getStorageKey(contactId),
    JSON.stringify(all.slice(-MAX_PROCESSED_EVENT_KEYS)),
  );
}

/** Deletes the list of events that a role has processed. Call this when the role is deleted. */
export const cleanupPendingEventsData = (contactId: string): void =>
  SyncStorage.removeItem(getStorageKey(contactId));

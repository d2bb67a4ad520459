import { getServerTime } from '@/core/api/serverTime';
import { readStoredJson, SyncStorage } from '@/core/state';
import type { MomentItem } from '@/model';
import { AI_BEHAVIOR_CONFIG } from '../../prompt/behaviorConfig';
import type { PendingMomentEvent } from '../../prompt/pendingEvents';

/*
 * What the user did in the moments feed and a role has not reacted to. An event is offered until
 * the role has answered a turn that told of it.
 */

const RECENT_MS = AI_BEHAVIOR_CONFIG.MOMENT_RECENT_DAYS * 24 * 60 * 60 * 1000;
const MOST_EVENTS = 5;
const MOST_PROCESSED_KEYS = 100;

const recordOf = (contactId: string) => `pending_events_processed_${contactId}`;

const readProcessedKeys = (contactId: string) => readStoredJson<string[]>(recordOf(contactId), []);

/** The name under which an event counts as done. */
export function toProcessedKey(
  { type, momentId, commentId }: PendingMomentEvent,
  profileId: string,
): string {
  if (type === 'new_moment') return `moment_${momentId}`;
  return type === 'moment_like'
    ? `like_${momentId}_${profileId}`
    : `comment_${momentId}_${commentId}`;
}

function findEvents(
  { id, userId, content, createdAt, likes = [], comments = [] }: MomentItem,
  profileId: string,
  contactId: string,
): PendingMomentEvent[] {
  const about = { momentId: id, momentContent: content };
  const ofRole = comments.filter((comment) => comment.userId === contactId);
  if (userId === profileId) {
    const hasReacted = likes.includes(contactId) || ofRole.length > 0;
    return hasReacted ? [] : [{ ...about, type: 'new_moment', timestamp: createdAt }];
  }
  if (userId !== contactId) return [];
  const like = { ...about, type: 'moment_like', timestamp: createdAt } as const;
  return [
    ...(likes.includes(profileId) ? [like] : []),
    ...comments
      .filter((comment) => comment.userId === profileId)
      .filter((comment) => !ofRole.some((answer) => answer.createdAt > comment.createdAt))
      .map((comment) => ({
        ...about,
        type: 'moment_comment' as const,
        commentContent: comment.content,
        commentId: comment.id,
        timestamp: comment.createdAt,
      })),
  ];
}

/** The events that the role is told of next, oldest first. */
export function detectPendingEvents(
  moments: readonly MomentItem[],
  profileId: string,
  contactId: string,
): PendingMomentEvent[] {
  const processed = new Set(readProcessedKeys(contactId));
  const cutOff = getServerTime() - RECENT_MS;
  return moments
    .filter(({ createdAt }) => createdAt >= cutOff)
    .flatMap((moment) => findEvents(moment, profileId, contactId))
    .filter((event) => !processed.has(toProcessedKey(event, profileId)))
    .sort((a, b) => (a.timestamp ?? 0) - (b.timestamp ?? 0))
    .slice(0, MOST_EVENTS);
}

/** Synchronous, so that two replies of a role cannot lose each other's keys. */
export function markEventsProcessed(contactId: string, keys: readonly string[]): void {
  const all = [...new Set([...readProcessedKeys(contactId), ...keys])];
  SyncStorage.note(recordOf(contactId), JSON.stringify(all.slice(-MOST_PROCESSED_KEYS)));
}

/** For a role that is deleted. */
export const cleanupPendingEventsData = (contactId: string): void =>
  SyncStorage.removeItem(recordOf(contactId));

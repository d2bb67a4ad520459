import { getServerTime } from '@/core/api/serverTime';
import { MomentImageUnderstandStatus, type MomentItem } from '@/model';
import { AI_BEHAVIOR_CONFIG } from '../behaviorConfig';

const DAY_MS = 24 * 60 * 60 * 1000;
const { FAILED, PENDING, REJECTED } = MomentImageUnderstandStatus;
const STATUSES_WITHOUT_IMAGE_DESCRIPTION = [FAILED, PENDING, REJECTED];

/**
 * Returns an author's newest moments (posts in the feed), with only the author's own likes and
 * comments. Leaves out moments whose image the AI could not describe or has not described yet.
 */
export const filterUserMoments = (
  moments: readonly MomentItem[] | undefined,
  authorId: string,
  maxCount = 50,
): MomentItem[] =>
  (moments ?? [])
    .filter(
      ({ userId, imageUnderstandStatus: status }) =>
        userId === authorId && !(status && STATUSES_WITHOUT_IMAGE_DESCRIPTION.includes(status)),
    )
    .map(({ image, imageUnderstandStatus, imageUnderstandId, ...moment }) => ({
      ...moment,
      likes: (moment.likes ?? []).filter((id) => id === authorId),
      comments: (moment.comments ?? []).filter(({ userId }) => userId === authorId),
    }))
    .slice(-maxCount);

/** Returns an author's recent moments (posts in the feed) as JSON, or '' if there are none. */
export function describeRecentMoments(
  moments: readonly MomentItem[] | undefined,
  authorId: string,
): string {
  const cutOff = getServerTime() - AI_BEHAVIOR_CONFIG.MOMENT_RECENT_DAYS * DAY_MS;
  const recent = filterUserMoments(moments, authorId)
    .filter(({ createdAt }) => createdAt > cutOff)
    .slice(0, AI_BEHAVIOR_CONFIG.MOMENT_MAX_COUNT)
    .map(({ content, createdAt }) => ({ content, time: createdAt }));
  return recent.length > 0 ? JSON.stringify(recent) : '';
}

import type { MomentComment, MomentItem } from '@/model';
import { store } from './accountState';
import { momentsAtom } from './atoms';

/**
 * Changes the moments for work that began in the given session. What ends after a sign-out is
 * dropped: a moment without an owner could go to the next account.
 */
export function changeMoments(
  session: AbortSignal,
  update: (moments: MomentItem[]) => MomentItem[],
): void {
  if (!session.aborted) store.set(momentsAtom, update);
}

export const addMoment = (session: AbortSignal, moment: MomentItem): void =>
  changeMoments(session, (moments) => [...moments, moment]);

/** A moment may have been deleted meanwhile. */
const changeMoment = (
  session: AbortSignal,
  id: string,
  change: (moment: MomentItem) => Partial<MomentItem>,
): void =>
  changeMoments(session, (moments) =>
    moments.map((moment) => (moment.id === id ? { ...moment, ...change(moment) } : moment)),
  );

export const likeMoment = (session: AbortSignal, momentId: string, likerId: string): void =>
  changeMoment(session, momentId, ({ likes }) => ({ likes: [...new Set([...likes, likerId])] }));

export const commentMoment = (
  session: AbortSignal,
  momentId: string,
  comment: MomentComment,
): void =>
  changeMoment(session, momentId, ({ comments = [] }) => ({ comments: [...comments, comment] }));

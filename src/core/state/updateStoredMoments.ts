import type { MomentComment, MomentItem } from '@/model';
import { atomStore } from './accountState';
import { momentsAtom } from './momentsAtoms';

/**
 * Changes the list of moments, which are posts in the user's feed. Does nothing if `session` has
 * ended, because the change would end up in the account of the next user.
 */
export function updateStoredMoments(
  session: AbortSignal,
  update: (moments: MomentItem[]) => MomentItem[],
): void {
  if (!session.aborted) atomStore.set(momentsAtom, update);
}

export const addMoment = (session: AbortSignal, moment: MomentItem): void =>
  updateStoredMoments(session, (moments) => [...moments, moment]);

/**
 * Changes one moment (a post in the user's feed). Does nothing if the moment was deleted in the
 * meantime.
 */
const updateMomentById = (
  session: AbortSignal,
  id: string,
  change: (moment: MomentItem) => Partial<MomentItem>,
): void =>
  updateStoredMoments(session, (moments) =>
    moments.map((moment) => (moment.id === id ? { ...moment, ...change(moment) } : moment)),
  );

export const likeMoment = (session: AbortSignal, momentId: string, likerId: string): void =>
  updateMomentById(session, momentId, ({ likes }) => ({
    likes: [...new Set([...likes, likerId])],
  }));

export const commentMoment = (
  session: AbortSignal,
  momentId: string,
  comment: MomentComment,
): void =>
  updateMomentById(session, momentId, ({ comments = [] }) => ({
    comments: [...comments, comment],
  }));

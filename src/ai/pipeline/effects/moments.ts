import { momentsAtom, store } from '@/core/state';
import type { MomentComment, MomentItem } from '@/model';

export const addMoment = (moment: MomentItem): void =>
  store.set(momentsAtom, (moments) => [...moments, moment]);

/** A moment may have been deleted while the role was thinking. */
const changeMoment = (id: string, change: (moment: MomentItem) => Partial<MomentItem>): void =>
  store.set(momentsAtom, (moments) =>
    moments.map((moment) => (moment.id === id ? { ...moment, ...change(moment) } : moment)),
  );

export const likeMoment = (momentId: string, roleId: string): void =>
  changeMoment(momentId, ({ likes }) => ({ likes: [...new Set([...likes, roleId])] }));

export const commentMoment = (momentId: string, comment: MomentComment): void =>
  changeMoment(momentId, ({ comments = [] }) => ({ comments: [...comments, comment] }));

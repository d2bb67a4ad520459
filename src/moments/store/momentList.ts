import { atomStore, momentDraftAtom, momentsAtom } from '@/core/state';
import type { MomentItem } from '@/model';
import { deleteMomentImageIfUnused } from './momentImages';

/** Adds a new post to the end of the list, which begins with the oldest post. */
export const addMoment = (moment: MomentItem): void =>
  atomStore.set(momentsAtom, (moments) => [...moments, moment]);

export const updateMoment = (
  id: string,
  change: (moment: MomentItem) => Partial<MomentItem>,
): void =>
  atomStore.set(momentsAtom, (moments) =>
    moments.map((moment) => (moment.id === id ? { ...moment, ...change(moment) } : moment)),
  );

export const findMoment = (id: string): MomentItem | undefined =>
  atomStore.get(momentsAtom).find((moment) => moment.id === id);

/**
 * Deletes a moment and its local image. Keeps the image if the draft of a new moment uses the same
 * file.
 */
export function deleteMoment(id: string): void {
  const image = findMoment(id)?.image;
  atomStore.set(momentsAtom, (moments) => moments.filter((moment) => moment.id !== id));
  if (image !== atomStore.get(momentDraftAtom)?.image) deleteMomentImageIfUnused(image);
}

import { momentDraftAtom, momentsAtom, store } from '@/core/state';
import type { MomentItem } from '@/model';
import { forgetMomentPicture } from './keepPicture';

/** New moments stand at the end. */
export const addMoment = (moment: MomentItem): void =>
  store.set(momentsAtom, (moments) => [...moments, moment]);

export const changeMoment = (
  id: string,
  change: (moment: MomentItem) => Partial<MomentItem>,
): void =>
  store.set(momentsAtom, (moments) =>
    moments.map((moment) => (moment.id === id ? { ...moment, ...change(moment) } : moment)),
  );

export const findMoment = (id: string): MomentItem | undefined =>
  store.get(momentsAtom).find((moment) => moment.id === id);

/** Its picture goes too, unless the draft has taken it over. */
export function deleteMoment(id: string): void {
  const image = findMoment(id)?.image;
  store.set(momentsAtom, (moments) => moments.filter((moment) => moment.id !== id));
  if (image !== store.get(momentDraftAtom)?.image) forgetMomentPicture(image);
}

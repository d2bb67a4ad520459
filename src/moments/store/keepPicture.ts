import { getLocalFilePrefix, saveToLocalFile } from '@/core/media';
import { momentDraftAtom, momentsAtom, store } from '@/core/state';
import { files } from '@/platform/files';

export const isWebAddress = (stored: string): boolean => /^https?:/i.test(stored);

/** Copies a picked picture to where it outlives the picker's own file, and answers its bare name. */
export const keepMomentPicture = (uri: string): Promise<string> => saveToLocalFile(uri);

/** Where a stored picture is shown and uploaded from: the device, or the web once it is there. */
export const toMomentPictureUri = (stored?: string | null): string | undefined =>
  getLocalFilePrefix(stored?.replace(/#\d+x\d+$/, ''));

/** Deletes a kept picture, unless a moment still has it. */
export function forgetMomentPicture(name?: string | null): void {
  if (!name || isWebAddress(name)) return;
  if (store.get(momentsAtom).some(({ image }) => image === name)) return;
  const uri = getLocalFilePrefix(name);
  if (uri) files.delete(uri).catch(() => undefined);
}

export const forgetDraftPicture = (): void =>
  forgetMomentPicture(store.get(momentDraftAtom)?.image);

import { copyText } from '../clipboard';
import type { ShareText } from './types';

export type { ShareResult } from './types';

/** A browser without such a sheet leaves the text on the clipboard. */
export const shareText: ShareText = async (text) => {
  if (!navigator.share) {
    await copyText(text);
    return { isShared: true, target: 'clipboard' };
  }
  try {
    await navigator.share({ text });
    return { isShared: true };
  } catch (error) {
    if ((error as Error).name === 'AbortError') return { isShared: false };
    throw error;
  }
};

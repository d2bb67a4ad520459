import { copyText } from '../clipboard';
import type { ShareTextFunction } from './types';

export type { ShareResult } from './types';

/**
 * Opens the browser's share sheet. If the browser has no share sheet, copies the text to the
 * clipboard.
 */
export const shareText: ShareTextFunction = async (text) => {
  if (!navigator.share) {
    await copyText(text);
    return { isShared: true, target: 'clipboard' };
  }
  try {
    await navigator.share({ text });
    return { isShared: true };
  } catch (error) {
    // This error means that the user has closed the share sheet.
    if ((error as Error).name === 'AbortError') return { isShared: false };
    throw error;
  }
};

import { useLayoutEffect } from 'react';
import type { ChatLayout } from '../layout/useChatLayout';
import { useStayAtEndOnResize } from './useStayAtEndOnResize';

interface KeepEndVisibleInput {
  layout: Pick<ChatLayout, 'list' | 'setPaused' | 'stayAtEnd' | 'markUserInput'>;
  /** Stops the automatic scrolling, for example while the newest messages are not loaded. */
  isPaused: boolean;
  /** The height of the space below the last message, in points. */
  bottomSpace: number;
}

/**
 * Keeps the end of the message list visible when the height of the list or the composer changes,
 * unless the user has scrolled up. Returns props for the view around the list.
 */
export function useKeepEndVisible({ layout, isPaused, bottomSpace }: KeepEndVisibleInput) {
  const { list, setPaused, stayAtEnd } = layout;
  useLayoutEffect(() => {
    setPaused(isPaused);
    stayAtEnd();
  }, [setPaused, stayAtEnd, isPaused, bottomSpace]);
  return useStayAtEndOnResize(list, layout);
}

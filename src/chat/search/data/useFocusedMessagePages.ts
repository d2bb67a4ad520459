import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import type { MessageSource } from './MessagePages';
import { useMessagePages } from './useMessagePages';

// Else the first sight of the screen would be that there is nothing.
const FROM_THE_START = { isLoading: true };

/** Reads anew at each visit of the screen, and whenever the source is another one. */
export function useFocusedMessagePages(source: MessageSource) {
  const { pages, ...state } = useMessagePages(FROM_THE_START);
  useFocusEffect(
    useCallback(() => {
      void pages.start(source);
      return () => pages.stop();
    }, [pages, source]),
  );
  return { ...state, loadMore: pages.loadMore };
}

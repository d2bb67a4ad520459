import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import type { MessageSource } from './MessagePages';
import { useMessagePages } from './useMessagePages';

// Otherwise the screen would briefly show that there are no results.
const INITIALLY_LOADING = { isLoading: true };

/** Loads the messages again on each visit to the screen, and when the source changes. */
export function useFocusedMessagePages(source: MessageSource) {
  const { pages, ...state } = useMessagePages(INITIALLY_LOADING);
  useFocusEffect(
    useCallback(() => {
      void pages.start(source);
      return () => pages.stop();
    }, [pages, source]),
  );
  return { ...state, loadMore: pages.loadMore };
}

import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import type { MessagePageLoader } from './SearchResultLoader';
import { useSearchResultLoader } from './useSearchResultLoader';

// Start in the loading state, because the screen would otherwise show "no results" for a moment.
const INITIALLY_LOADING = { isLoading: true };

/** Loads the messages each time the screen gets the focus, and each time `source` changes. */
export function useFocusedMessagePages(source: MessagePageLoader) {
  const { pages, ...state } = useSearchResultLoader(INITIALLY_LOADING);
  useFocusEffect(
    useCallback(() => {
      void pages.start(source);
      return () => pages.stop();
    }, [pages, source]),
  );
  return { ...state, loadMore: pages.loadMore };
}

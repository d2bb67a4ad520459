import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import type { MessagePageLoader } from './SearchResultLoader';
import { useSearchResultLoader } from './useSearchResultLoader';

// Start in the loading state, because the screen would otherwise show "no results" for a moment.
const INITIALLY_LOADING = { isLoading: true };

/**
 * Loads the messages each time the screen gets the focus, and each time `source` changes. So create
 * `source` with `useMemo`.
 */
export function useFocusedMessagePages(source: MessagePageLoader) {
  const { loader, state } = useSearchResultLoader(INITIALLY_LOADING);
  useFocusEffect(
    useCallback(() => {
      void loader.start(source);
      return () => loader.stop();
    }, [loader, source]),
  );
  return { ...state, loadMore: loader.loadMore };
}

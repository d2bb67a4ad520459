import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import type { SearchSource } from './SearchResultLoader';
import { useSearchResultLoader } from './useSearchResultLoader';

/**
 * Loads the messages each time the screen gets the focus, and each time `source` changes. So create
 * `source` with `useMemo`.
 */
export function useFocusedMessagePages(source: SearchSource) {
  const { loader, results } = useSearchResultLoader();
  useFocusEffect(
    useCallback(() => {
      void loader.start(source);
      return () => loader.stop();
    }, [loader, source]),
  );
  return { ...results, loadMore: loader.loadMore };
}

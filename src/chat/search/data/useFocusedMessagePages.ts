import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import type { MessageSource } from './MessagePages';
import { useMessagePages } from './useMessagePages';

// The initial state is "loading". Otherwise the screen would briefly show that there are no
// results.
const INITIALLY_LOADING = { isLoading: true };

/** Loads the messages each time the screen gets focus, and when `source` changes. */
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

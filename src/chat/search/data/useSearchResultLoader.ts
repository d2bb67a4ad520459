import { useEffect, useState, useSyncExternalStore } from 'react';
import { SearchResultLoader } from './SearchResultLoader';

export function useSearchResultLoader(options?: { isLoading: boolean }) {
  const [pages] = useState(() => new SearchResultLoader(options));
  const state = useSyncExternalStore(pages.subscribe, pages.getState, pages.getState);
  useEffect(() => () => pages.stop(), [pages]);
  return { pages, ...state };
}

import { useEffect, useState, useSyncExternalStore } from 'react';
import { SearchResultLoader } from './SearchResultLoader';

export function useSearchResultLoader(options?: { isLoading: boolean }) {
  const [loader] = useState(() => new SearchResultLoader(options));
  const state = useSyncExternalStore(loader.subscribe, loader.getState, loader.getState);
  useEffect(() => () => loader.stop(), [loader]);
  return { loader, state };
}

import { useEffect, useState, useSyncExternalStore } from 'react';
import { SearchResultLoader } from './SearchResultLoader';

/** Creates a loader for the screen. Stops loading when the screen closes. */
export function useSearchResultLoader() {
  const [loader] = useState(() => new SearchResultLoader());
  const results = useSyncExternalStore(loader.subscribe, loader.getResults, loader.getResults);
  useEffect(() => () => loader.stop(), [loader]);
  return { loader, results };
}

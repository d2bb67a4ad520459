import { useEffect, useState, useSyncExternalStore } from 'react';
import { MessagePages } from './MessagePages';

export function useMessagePages(options?: { isLoading: boolean }) {
  const [pages] = useState(() => new MessagePages(options));
  const state = useSyncExternalStore(pages.subscribe, pages.getState, pages.getState);
  useEffect(() => () => pages.stop(), [pages]);
  return { pages, ...state };
}

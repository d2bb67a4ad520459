import { useSetAtom } from 'jotai';
import { useEffect } from 'react';
import { tabBarBadgeAtom } from '@/core/state';

/** Shows a count on the tab of the messages; nothing and zero show none. */
export function useTabBarBadge(value?: number | string): void {
  const setBadge = useSetAtom(tabBarBadgeAtom);
  useEffect(() => {
    setBadge(typeof value === 'string' || (value ?? 0) > 0 ? value : undefined);
  }, [value, setBadge]);
}

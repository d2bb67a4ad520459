import { useSetAtom } from 'jotai';
import { useEffect } from 'react';
import { tabBarBadgeAtom } from '@/core/state';

/** Sets the badge of the Messages tab. Zero and undefined remove it. */
export function useTabBarBadge(value?: number | string): void {
  const setBadge = useSetAtom(tabBarBadgeAtom);
  useEffect(() => {
    const hasBadge = typeof value === 'string' || (value ?? 0) > 0;
    setBadge(hasBadge ? value : undefined);
  }, [value, setBadge]);
}

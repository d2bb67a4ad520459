import { useSetAtom } from 'jotai';
import { useEffect } from 'react';
import { tabBarBadgeAtom } from '@/core/state';

/** Sets the badge of the Messages tab. Zero or undefined removes the badge. */
export function useTabBarBadge(value?: number | string): void {
  const setBadge = useSetAtom(tabBarBadgeAtom);
  useEffect(() => {
    const hasBadge = typeof value === 'string' || (value ?? 0) > 0;
    setBadge(hasBadge ? value : undefined);
  }, [value, setBadge]);
}

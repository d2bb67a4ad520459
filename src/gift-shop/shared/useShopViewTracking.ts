import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { sensorTrack } from '@/core/analytics';
import type { Contact } from '@/model';

/** Reports a page view of the shop to analytics, with the role that will receive the gifts. */
export function useShopViewTracking(path: string, contact?: Contact): void {
  const { id, name } = contact ?? {};
  useFocusEffect(
    useCallback(() => {
      if (!id) return undefined;
      return sensorTrack.enterPage(path, { id, title: name, type: 'ROLE' });
    }, [path, id, name]),
  );
}

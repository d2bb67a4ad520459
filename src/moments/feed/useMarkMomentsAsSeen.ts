import { useIsFocused } from 'expo-router';
import { useEffect } from 'react';
import { logger } from '@/core/diagnostics';
import { useIsOnline } from '@/core/query';
import type { MomentItem } from '@/model';
import { markMomentsAsSeen, useMomentsNotifications } from '../notifications';
import { resumePendingImageUnderstanding } from '../store';

/**
 * Does two things while the feed is visible: marks new moments as seen, and fetches the image
 * descriptions that were unfinished when the app was closed or the connection was lost.
 */
export function useMarkMomentsAsSeen(moments: readonly MomentItem[]): void {
  const isFocused = useIsFocused();
  const isOnline = useIsOnline();
  const { newMomentsCount } = useMomentsNotifications();

  useEffect(() => {
    if (isFocused) markMomentsAsSeen();
  }, [isFocused, moments, newMomentsCount]);

  // When the device is back online, this effect runs again.
  useEffect(() => {
    if (!isFocused) return;
    resumePendingImageUnderstanding().catch((error: unknown) =>
      logger.error('恢复图片理解轮询失败:', error),
    );
  }, [isFocused, isOnline, moments]);
}

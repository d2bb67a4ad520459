import { useIsFocused } from 'expo-router';
import { useEffect } from 'react';
import { logger } from '@/core/diagnostics';
import type { MomentItem } from '@/model';
import { markMomentsAsSeen, useMomentsNotifications } from '../notifications';
import { resumePendingImageUnderstanding } from '../store';

/**
 * Does two things while the feed is visible: marks new moments as seen, and fetches the image
 * descriptions that were unfinished when the app was closed.
 */
export function useMarkMomentsAsSeen(moments: readonly MomentItem[]): void {
  const isFocused = useIsFocused();
  const { newMomentsCount } = useMomentsNotifications();

  useEffect(() => {
    if (isFocused) markMomentsAsSeen();
  }, [isFocused, moments, newMomentsCount]);

  useEffect(() => {
    if (!isFocused) return;
    resumePendingImageUnderstanding().catch((error: unknown) =>
      logger.error('恢复图片理解轮询失败:', error),
    );
  }, [isFocused, moments]);
}

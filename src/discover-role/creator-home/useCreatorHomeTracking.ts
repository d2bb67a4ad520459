import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { sensorTrack } from '@/core/analytics';

export function useCreatorHomeTracking(id: string, title: string): void {
  useFocusEffect(
    useCallback(() => {
      if (!id) return undefined;
      const page = { id, title, type: 'CREATOR' };
      sensorTrack.setPathname('/more/creator-home');
      sensorTrack.updateCreateRoleSessionId();
      sensorTrack.updatePageInfo(page);
      sensorTrack.pageView({ page_info: page });
      return () => sensorTrack.clearPageInfo();
    }, [id, title]),
  );
}

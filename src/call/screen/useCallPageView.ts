import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { sensorTrack } from '@/core/analytics';

export function useCallPageView(id: string, title: string): void {
  useFocusEffect(
    useCallback(() => {
      sensorTrack.setPathname('/trtc/call');
      sensorTrack.updatePageInfo({ id, title, type: 'ROLE' });
      sensorTrack.pageView();
      return () => sensorTrack.clearPageInfo();
    }, [id, title]),
  );
}

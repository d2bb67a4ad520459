import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { sensorTrack, type TrackProperties } from '@/core/analytics';

/** Reports the page's view, and returns what reports a click on it. */
export function useReceiptTracking(id = '', title = '') {
  useFocusEffect(
    useCallback(() => {
      const page_info = { id, title, type: 'ROLE' };
      sensorTrack.setPathname('/chat/read-receipt-style');
      sensorTrack.updatePageInfo(page_info);
      sensorTrack.pageView({ page_info });
      return () => sensorTrack.clearPageInfo();
    }, [id, title]),
  );
  return (event: string, content_info: TrackProperties['content_info']) =>
    sensorTrack.click(event, { page_info: { id, title, type: 'ROLE' }, content_info });
}

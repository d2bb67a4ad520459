import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { buildGroupTrackInfo, sensorTrack, type AnalyticsProperties } from '@/core/analytics';
import { getGroupById } from '@/core/state';

/** Sends a page view to analytics each time a screen of the group gets focus. */
export function useTrackGroupPageView(groupId: string, path: string, sourcePage?: string): void {
  useFocusEffect(
    useCallback(() => {
      const group = getGroupById(groupId);
      if (!group) return;
      const properties: AnalyticsProperties = { group_info: buildGroupTrackInfo(group) };
      if (sourcePage) properties.event_info = { source_page: sourcePage };
      sensorTrack.setPathname(path);
      sensorTrack.pageView(properties);
    }, [groupId, path, sourcePage]),
  );
}

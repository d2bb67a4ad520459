import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef } from 'react';
import { sensorTrack } from '@/core/analytics';

interface RolePageView {
  pageName: string;
  /** The page is reported once both of these are known. */
  id?: string;
  title?: string;
  sourcePage: string;
  /** The same role in the user's own list. */
  linkedId?: string;
}

/** Tells analytics each time that a role's page comes into view. */
export function useRolePageView({ pageName, id, title, sourcePage, linkedId }: RolePageView): void {
  // A role that is added meanwhile is no second view.
  const latestLinkedId = useRef(linkedId);
  useEffect(() => {
    latestLinkedId.current = linkedId;
  });
  useFocusEffect(
    useCallback(() => {
      if (!id || !title) return;
      const { current } = latestLinkedId;
      sensorTrack.setPathname(`/${pageName}`);
      sensorTrack.updatePageInfo({ id, title, type: 'TEMPLATE' });
      sensorTrack.pageView({
        ...(current && { content_add_info: { id: current, type: 'ROLE' } }),
        event_info: { source_page: sourcePage },
      });
      return () => sensorTrack.clearPageInfo();
    }, [pageName, id, title, sourcePage]),
  );
}

import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef } from 'react';
import { sensorTrack } from '@/core/analytics';

interface RolePageViewEvent {
  pageName: string;
  /** The id of the role's page. The view is reported as soon as the id and the title are known. */
  id?: string;
  title?: string;
  sourcePage: string;
  /** The id of the role among the user's contacts. Undefined until the user adds the role. */
  chatRoleId?: string;
}

export function useRolePageTracking({
  pageName,
  id,
  title,
  sourcePage,
  chatRoleId,
}: RolePageViewEvent): void {
  // Keep this id in a ref. The id changes when the user adds the role, which must not count as
  // another view of the page.
  const latestChatRoleId = useRef(chatRoleId);
  useEffect(() => {
    latestChatRoleId.current = chatRoleId;
  });
  useFocusEffect(
    useCallback(() => {
      if (!id || !title) return;
      const { current } = latestChatRoleId;
      sensorTrack.setPathname(`/${pageName}`);
      sensorTrack.updatePageInfo({ id, title, type: 'TEMPLATE' });
      sensorTrack.pageView({
        content_add_info: current ? { id: current, type: 'ROLE' } : undefined,
        event_info: { source_page: sourcePage },
      });
      return () => sensorTrack.clearPageInfo();
    }, [pageName, id, title, sourcePage]),
  );
}

import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef } from 'react';
import { sensorTrack } from '@/core/analytics';

interface RolePageTrackingInput {
  pageName: string;
  /** The id of the template or published role that the page shows. */
  id?: string;
  title?: string;
  sourcePage: string;
  /** The id of the role among the user's contacts. Undefined until the user adds the role. */
  chatRoleId?: string;
}

/** Reports a page view each time the page gains focus, as soon as its id and title are known. */
export function useRolePageTracking(view: RolePageTrackingInput): void {
  // While the page is open, the title may be updated, and the user may add the role. Read these
  // details from a ref, so that such a change does not count as another view.
  const latestView = useRef(view);
  useEffect(() => {
    latestView.current = view;
  });
  const { id } = view;
  const hasTitle = !!view.title;
  useFocusEffect(
    useCallback(() => {
      if (!id || !hasTitle) return;
      const { pageName, title, sourcePage, chatRoleId } = latestView.current;
      const page = { id, title, type: 'TEMPLATE' };
      return sensorTrack.enterPage(`/${pageName}`, page, {
        content_add_info: chatRoleId ? { id: chatRoleId, type: 'ROLE' } : undefined,
        event_info: { source_page: sourcePage },
      });
    }, [id, hasTitle]),
  );
}

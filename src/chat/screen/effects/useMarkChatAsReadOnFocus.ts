import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef } from 'react';
import { sensorTrack } from '@/core/analytics';
import { activeChatContactIdAtom, atomStore } from '@/core/state';
import type { Contact } from '@/model';
import { clearUnread } from '@/roles/unread';
import { DISCOVER_ROLE_PAGE_ROUTE } from './fromRolePage';

/**
 * While the screen has focus, marks the chat as active and clears its unread count. Also sends an
 * analytics event about the visit.
 */
export function useMarkChatAsReadOnFocus(contact?: Contact, from?: string): void {
  const id = contact?.id;
  const latestTitle = useRef(contact?.name);
  useEffect(() => {
    latestTitle.current = contact?.name;
  });

  useFocusEffect(
    useCallback(() => {
      if (!id) return;
      sensorTrack.setPathname('/chat');
      sensorTrack.updatePageInfo({ id, title: latestTitle.current, type: 'ROLE' });
      sensorTrack.pageView();
      atomStore.set(activeChatContactIdAtom, id);
      // Messages that arrived while another screen covered the chat are visible now, so mark them
      // as read.
      clearUnread(id);
      return () => {
        atomStore.set(activeChatContactIdAtom, null);
        if (from === DISCOVER_ROLE_PAGE_ROUTE) sensorTrack.clearCreateRoleSessionId();
      };
    }, [id, from]),
  );
  useEffect(() => () => sensorTrack.clearPageInfo(), []);
}

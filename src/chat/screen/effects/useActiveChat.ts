import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef } from 'react';
import { sensorTrack } from '@/core/analytics';
import { activeChatContactIdAtom, store } from '@/core/state';
import type { Contact } from '@/model';
import { clearUnread } from '@/roles/unread';
import { FROM_ROLE_PAGE } from './fromRolePage';

/** While a chat has the focus, the rest of the app knows it. */
export function useActiveChat(contact?: Contact, from?: string): void {
  const id = contact?.id;
  const title = useRef(contact?.name);
  useEffect(() => {
    title.current = contact?.name;
  });

  useFocusEffect(
    useCallback(() => {
      if (!id) return;
      sensorTrack.setPathname('/chat');
      sensorTrack.updatePageInfo({ id, title: title.current, type: 'ROLE' });
      sensorTrack.pageView();
      store.set(activeChatContactIdAtom, id);
      // What came while another page lay above the chat is in view now.
      clearUnread(id);
      return () => {
        store.set(activeChatContactIdAtom, null);
        if (from === FROM_ROLE_PAGE) sensorTrack.clearCreateRoleSessionId();
      };
    }, [id, from]),
  );
  useEffect(() => () => sensorTrack.clearPageInfo(), []);
}

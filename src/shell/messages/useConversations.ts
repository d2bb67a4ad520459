import { notifyManager, useQueryClient } from '@tanstack/react-query';
import { useCallback, useMemo, useSyncExternalStore } from 'react';
import { contactsAtom, groupsAtom, useAtomValue } from '@/core/state';
import { areFirstChatPreviewsLoadingAtom } from '@/roles/contacts/pendingPreviews';
import { getCachedAnnouncements } from '@/roles/official/cachedAnnouncements';
import {
  getContactsForChatList,
  isOfficialAssistant,
  listConversations,
  type Conversation,
} from './listConversations';

/**
 * Returns whether there are announcements, or undefined until `useAnnouncements` has fetched them.
 *
 * Does not call `useQuery`, because browsers load the code that fetches the announcements only
 * after the first page. Without this code, `useQuery` would create an unusable cache entry.
 */
function useHasAnnouncements(): boolean | undefined {
  const client = useQueryClient();
  const cache = client.getQueryCache();
  const subscribe = useCallback(
    (onChange: () => void) => cache.subscribe(notifyManager.batchCalls(onChange)),
    [cache],
  );
  return useSyncExternalStore(subscribe, () => {
    const announcements = getCachedAnnouncements(client);
    return announcements && announcements.length > 0;
  });
}

interface Conversations {
  /** Empty while `isLoading` is true, so that all rows appear at the same time. */
  conversations: Conversation[];
  /** Whether the chats cannot be sorted yet, because their last messages are still loading. */
  isLoading: boolean;
}

/** Returns the rows of the list of chats. */
export function useConversations(): Conversations {
  const contacts = useAtomValue(contactsAtom);
  const groups = useAtomValue(groupsAtom);
  const hasAnnouncements = useHasAnnouncements();
  const arePreviewsPending = useAtomValue(areFirstChatPreviewsLoadingAtom);
  return useMemo(() => {
    const listedRoles = getContactsForChatList(contacts, arePreviewsPending);
    const hasHiddenRoles = listedRoles.length < contacts.length;
    // The official assistant is never hidden, so the list is still loading if it only contains the
    // assistant.
    const isLoading = hasHiddenRoles && listedRoles.every(isOfficialAssistant);
    return {
      conversations: isLoading ? [] : listConversations(listedRoles, groups, hasAnnouncements),
      isLoading,
    };
  }, [contacts, groups, hasAnnouncements, arePreviewsPending]);
}

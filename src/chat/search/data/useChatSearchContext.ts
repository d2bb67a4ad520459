import { useMemo } from 'react';
import { useRouteParams } from '@/core/routes';

/** The chat that the search screen belongs to. */
export interface ChatSearchContext {
  /** The id under which the chat's messages are stored. */
  chatId: string;
  /** The id of the group. Undefined for chats with a single role. */
  groupId?: string;
}

export function useChatSearchContext(): ChatSearchContext {
  const { id: chatId = '', groupId } = useRouteParams<{ id: string; groupId: string }>();
  return useMemo(() => ({ chatId, groupId: groupId || undefined }), [chatId, groupId]);
}

import { useMemo } from 'react';
import { useRouteParams } from '@/core/routes';

/** The chat in which the user is searching. */
export interface ChatSearchContext {
  /** The id under which the chat's messages are stored. */
  chatId: string;
  /** The group's own id. Undefined for chats with one role. */
  groupId?: string;
}

export function useChatSearchContext(): ChatSearchContext {
  const { id: chatId = '', groupId } = useRouteParams<{ id: string; groupId: string }>();
  return useMemo(() => ({ chatId, groupId: groupId || undefined }), [chatId, groupId]);
}

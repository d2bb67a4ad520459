import { useMemo } from 'react';
import { useRouteParams } from '@/core/routes';

/** The chat that a search screen works on. */
export interface ChatSearchContext {
  /** Under which its messages are stored. */
  chatId: string;
  /** Under which a group is opened; only groups have one. */
  groupId?: string;
}

export function useChatSearchContext(): ChatSearchContext {
  const { id: chatId = '', groupId } = useRouteParams<{ id: string; groupId: string }>();
  return useMemo(() => ({ chatId, groupId: groupId || undefined }), [chatId, groupId]);
}

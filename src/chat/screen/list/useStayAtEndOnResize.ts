import type { RefObject } from 'react';
import type { ChatLayout } from '../layout/useChatLayout';
import type { MessageListRef } from './MessageListRef';

/**
 * Keeps the end visible when the height of the list changes. Returns props for the view around the
 * list.
 */
export const useStayAtEndOnResize = (
  _list: RefObject<MessageListRef | null>,
  { stayAtEnd }: Pick<ChatLayout, 'stayAtEnd' | 'markUserInput'>,
): { onLayout?: () => void } => ({ onLayout: stayAtEnd });

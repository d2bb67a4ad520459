import type { RefObject } from 'react';
import type { ChatLayout } from '../layout/useChatLayout';
import type { MessageListRef } from './messageListTypes';

/**
 * Keeps the end in view when the list changes its height. Returns props for the view around the
 * list.
 */
export const useStayAtEndOnResize = (
  _list: RefObject<MessageListRef | null>,
  _isRendered: boolean,
  { stayAtEnd }: Pick<ChatLayout, 'stayAtEnd' | 'markUserInput'>,
): { onLayout?: () => void } => ({ onLayout: stayAtEnd });

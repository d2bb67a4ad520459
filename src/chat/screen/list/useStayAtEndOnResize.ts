import type { RefObject } from 'react';
import type { ChatDock } from '../dock/useChatDock';
import type { MessageListRef } from './messageListTypes';

/**
 * Keeps the end in view when the list changes its height. Returns props for the view around the
 * list.
 */
export const useStayAtEndOnResize = (
  _list: RefObject<MessageListRef | null>,
  _isRendered: boolean,
  { stayAtEnd }: Pick<ChatDock, 'stayAtEnd' | 'markUserInput'>,
): { onLayout?: () => void } => ({ onLayout: stayAtEnd });

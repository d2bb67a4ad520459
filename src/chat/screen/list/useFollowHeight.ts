import type { RefObject } from 'react';
import type { ChatDock } from '../dock/useChatDock';
import type { MessageListRef } from './messageListRef';

/** Keeps the end in view whenever the list gets another height; for the view around the list. */
export const useFollowHeight = (
  _list: RefObject<MessageListRef | null>,
  _isThere: boolean,
  { stayAtEnd }: Pick<ChatDock, 'stayAtEnd' | 'noteHand'>,
): { onLayout?: () => void } => ({ onLayout: stayAtEnd });

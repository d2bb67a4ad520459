import type { RefObject } from 'react';
import type { MessageListRef } from './messageListRef';

/** Keeps the end in view whenever the list gets another height; for the view around the list. */
export const useFollowHeight = (
  _list: RefObject<MessageListRef | null>,
  _isThere: boolean,
  stayAtEnd: () => void,
): { onLayout?: () => void } => ({ onLayout: stayAtEnd });

import { useRef, useState } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { ChatBarHandle } from '../../composer/types';
import type { MessageListRef } from '../list/messageListRef';
import { useStayAtEnd } from '../list/useStayAtEnd';
import { useChatGlassEffect } from './useChatGlassEffect';

/** Of the composer, until it has been measured. */
const USUAL_HEIGHT = 52;

/** What the list and the composer, which stands under or over it, know of each other. */
export function useChatDock() {
  const { bottom } = useSafeAreaInsets();
  const [composerHeight, setComposerHeight] = useState(bottom + USUAL_HEIGHT);
  const list = useRef<MessageListRef>(null);
  return {
    list,
    ...useStayAtEnd(list),
    composer: useRef<ChatBarHandle>(null),
    isGlass: useChatGlassEffect(),
    composerHeight,
    setComposerHeight,
  };
}

export type ChatDock = ReturnType<typeof useChatDock>;

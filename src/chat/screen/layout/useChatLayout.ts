import { useRef, useState } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { chatGlassEffectEnabledAtom, useAtomValue } from '@/core/state';
import { isChatGlassEffectAvailable } from '@/platform/device/chatGlassEffect';
import type { ChatBarHandle } from '../../composer/types';
import type { MessageListRef } from '../list/MessageListRef';
import { useStayAtEnd } from '../list/useStayAtEnd';

/**
 * The assumed height of the composer until it is measured, in points. Does not include the safe
 * area.
 */
const DEFAULT_COMPOSER_HEIGHT = 52;

const isGlassAvailable = isChatGlassEffectAvailable();

/** Whether the chat's header and composer have a glass effect. */
const useChatGlassEffect = (): boolean =>
  useAtomValue(chatGlassEffectEnabledAtom) && isGlassAvailable;

/**
 * Returns the state that the message list and the composer share, such as the composer's height.
 */
export function useChatLayout() {
  const { bottom } = useSafeAreaInsets();
  const [composerHeight, setComposerHeight] = useState(bottom + DEFAULT_COMPOSER_HEIGHT);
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

export type ChatLayout = ReturnType<typeof useChatLayout>;

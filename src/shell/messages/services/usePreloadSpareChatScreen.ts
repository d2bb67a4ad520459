import { useFocusEffect, useNavigation, useNavigationContainerRef } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { preloadBubbleThemes } from '@/chat';
import { isWeb } from '@/platform/device';
import { registerSpareChatScreen } from '@/roles/chatPreloading';
import { PRELOAD_DELAY_MS } from '../../later/lazyChunk';
import {
  excludeSpareScreensFromHistory,
  openChatInSpareScreen,
  preloadSpareChatScreen,
} from './spareChatScreen';

/**
 * Preloads an empty chat screen in the background, so that only the content must be rendered when
 * the user opens a chat.
 */
export function usePreloadSpareChatScreen(): void {
  const navigation = useNavigation();
  const container = useNavigationContainerRef();
  useEffect(() => {
    // The check of `container.current` is only for TypeScript: the container always exists when
    // this code runs.
    if (!isWeb || !container.current) return undefined;
    return excludeSpareScreensFromHistory(container.current);
  }, [container]);

  useFocusEffect(
    useCallback(() => {
      // This screen belongs to the tabs. The stack that contains the chat screen is the parent of
      // the tabs.
      const stack = navigation.getParent();
      if (!stack) return undefined;
      const timer = setTimeout(() => {
        preloadBubbleThemes();
        preloadSpareChatScreen(stack);
      }, PRELOAD_DELAY_MS);
      const unregisterSpareChat = registerSpareChatScreen((params) =>
        openChatInSpareScreen(stack, params),
      );
      return () => {
        clearTimeout(timer);
        unregisterSpareChat();
      };
    }, [navigation]),
  );
}

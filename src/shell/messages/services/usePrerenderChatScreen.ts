import { useFocusEffect, useNavigation, useNavigationContainerRef } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { preloadBubbleThemes } from '@/chat';
import { isWeb } from '@/platform/device';
import { registerPrerenderedChatScreenOpener } from '@/roles/chatPreloading';
import { PRELOAD_DELAY_MS } from '../../later/lazyChunk';
import {
  openChatInPrerenderedScreen,
  prerenderChatScreen,
  skipPrerenderedScreensOnBrowserBack,
} from './prerenderedChatScreen';

/**
 * Preloads an empty chat screen in the background, so that only the content must be rendered when
 * the user opens a chat.
 */
export function usePrerenderChatScreen(): void {
  const navigation = useNavigation();
  const container = useNavigationContainerRef();
  useEffect(() => {
    // The check of `container.current` is only for TypeScript: the container always exists when
    // this code runs.
    if (!isWeb || !container.current) return undefined;
    return skipPrerenderedScreensOnBrowserBack(container.current);
  }, [container]);

  useFocusEffect(
    useCallback(() => {
      // Only the stack around the tabs can open the chat screen. This stack is the parent of the
      // tabs' navigator.
      const stack = navigation.getParent();
      if (!stack) return undefined;
      const timer = setTimeout(() => {
        preloadBubbleThemes();
        prerenderChatScreen(stack);
      }, PRELOAD_DELAY_MS);
      const unregisterPrerenderedScreen = registerPrerenderedChatScreenOpener((params) =>
        openChatInPrerenderedScreen(stack, params),
      );
      return () => {
        clearTimeout(timer);
        unregisterPrerenderedScreen();
      };
    }, [navigation]),
  );
}

import { useFocusEffect, useNavigation, useNavigationContainerRef } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { preloadBubbleThemes } from '@/chat';
import { isWeb } from '@/platform/device';
import { registerPrerenderedChatScreenOpener } from '@/roles/prerenderedChatScreen';
import { PRELOAD_DELAY_MS } from '../../later/lazyChunk';
import {
  openChatInPrerenderedScreen,
  prerenderChatScreen,
  skipPrerenderedScreensOnBrowserBack,
} from './prerenderedChatScreen';

/**
 * Prevents chats from opening in a screen that still shows another chat. Without this hook, this
 * could happen after the user has pressed the browser's back button.
 */
function useFixBrowserBackButton(): void {
  const container = useNavigationContainerRef();
  useEffect(() => {
    // The check of `container.current` is only for TypeScript: the container always exists when
    // this code runs.
    if (!isWeb || !container.current) return undefined;
    return skipPrerenderedScreensOnBrowserBack(container.current);
  }, [container]);
}

/**
 * Renders an empty chat screen in the background while the calling screen has the focus. `openChat`
 * then shows a chat in that screen, which is faster. Call this hook in a tab screen.
 */
export function usePrerenderChatScreen(): void {
  const navigation = useNavigation();
  useFixBrowserBackButton();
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
      // Do not wait for the timer above: if no screen has been prerendered yet,
      // `openChatInPrerenderedScreen` opens the chat in a new screen.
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

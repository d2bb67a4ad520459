import { router, useFocusEffect, useNavigation, useNavigationContainerRef } from 'expo-router';
import {
  StackActions,
  type ParamListBase,
  type StackNavigationState,
} from 'expo-router/react-navigation';
import { useCallback, useEffect } from 'react';
import { preloadBubbleThemes } from '@/chat';
import { isWeb } from '@/platform/device';
import { registerSpareChatScreen } from '@/roles/chatPreloading';
import { PRELOAD_DELAY_MS } from '../../later/lazyChunk';
import { excludeSpareScreensFromHistory } from './spareScreenHistory';

/** The URL of the chat screen, and its name in the navigation stack. */
const CHAT_URL = '/chat';
const CHAT_SCREEN_NAME = 'chat/index';

type StackState = StackNavigationState<ParamListBase>;

/**
 * Preloads an empty chat screen in the background, so that only the content must be rendered when
 * the user opens a chat.
 */
export function usePreloadSpareChat(): void {
  const navigation = useNavigation();
  const container = useNavigationContainerRef();
  useEffect(() => {
    if (!isWeb || !container.current) return undefined;
    return excludeSpareScreensFromHistory(container.current);
  }, [container]);

  useFocusEffect(
    useCallback(() => {
      // Use the parent stack, because it contains the chat screen. The tabs are another screen of
      // this stack.
      const stack = navigation.getParent();
      if (!stack) return undefined;
      const timer = setTimeout(() => {
        preloadBubbleThemes();
        const { preloadedRoutes } = stack.getState() as StackState;
        if (preloadedRoutes.length === 0) router.prefetch(CHAT_URL);
      }, PRELOAD_DELAY_MS);
      // To open a chat, push the screen with this name: only then does the router show the
      // preloaded screen.
      const unregisterSpareChat = registerSpareChatScreen((params) =>
        stack.dispatch(StackActions.push(CHAT_SCREEN_NAME, params)),
      );
      return () => {
        clearTimeout(timer);
        unregisterSpareChat();
      };
    }, [navigation]),
  );
}

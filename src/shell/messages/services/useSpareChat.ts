import { router, useFocusEffect, useNavigation, useNavigationContainerRef } from 'expo-router';
import {
  StackActions,
  type NavigationContainerRef,
  type NavigationState,
  type ParamListBase,
  type PartialState,
  type StackNavigationState,
} from 'expo-router/react-navigation';
import { useCallback, useEffect } from 'react';
import { preloadBubbleThemes } from '@/chat';
import { isWeb } from '@/platform/device';
import { registerSpareChatScreen } from '@/roles/openChat';

/**
 * Delay before the preloading starts. The screen transition has ended by then, so preloading does
 * not make its animation stutter.
 */
const PRELOAD_DELAY_MS = 500;

type StackState = StackNavigationState<ParamListBase>;
type AnyNavigationState = NavigationState | PartialState<NavigationState>;

/**
 * Preloads an empty chat screen in the background, so that only the content must be rendered when
 * the user opens a chat.
 */
export function useSpareChat(): void {
  const navigation = useNavigation();
  const container = useNavigationContainerRef();
  useEffect(() => {
    if (!isWeb || !container.current) return undefined;
    return excludeSpareScreensFromHistory(container.current);
  }, [container]);

  useFocusEffect(
    useCallback(() => {
      const timer = setTimeout(() => {
        preloadBubbleThemes();
        const stack = navigation.getParent()?.getState() as StackState | undefined;
        if (stack?.preloadedRoutes.length === 0) router.prefetch('/chat');
      }, PRELOAD_DELAY_MS);
      // Open chats by pushing the route `chat/index`, because the router then shows the preloaded
      // screen.
      const unregisterSpareChat = registerSpareChatScreen((params) =>
        navigation.getParent()?.dispatch(StackActions.push('chat/index', params)),
      );
      return () => {
        clearTimeout(timer);
        unregisterSpareChat();
      };
    }, [navigation]),
  );
}

/**
 * Removes preloaded chat screens from the navigation states that the router restores when the user
 * goes back in the browser. By then, a chat has used the preloaded screen, so the next chat would
 * show the old content. Returns a function that undoes this change of the router.
 */
function excludeSpareScreensFromHistory(
  container: NavigationContainerRef<ParamListBase>,
): () => void {
  const { resetRoot } = container;
  container.resetRoot = (state) => resetRoot(state && removeSpareScreens(state));
  return () => {
    container.resetRoot = resetRoot;
  };
}

const removeSpareScreens = (root: AnyNavigationState): AnyNavigationState =>
  ({
    ...root,
    routes: root.routes.map((route) =>
      route.state?.type === 'stack'
        ? { ...route, state: { ...route.state, preloadedRoutes: [] } }
        : route,
    ),
    // The router's types contain `preloadedRoutes` only for stacks, so a cast is needed.
  }) as AnyNavigationState;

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
 * Delay until the transition to the list of chats has ended, so that the work does not disturb the
 * transition.
 */
const PRELOAD_DELAY_MS = 500;

type StackState = StackNavigationState<ParamListBase>;
type AnyNavigationState = NavigationState | PartialState<NavigationState>;

/**
 * Renders an empty chat screen in the background, so that a chat opens faster: only its content is
 * missing.
 */
export function useSpareChat(): void {
  const navigation = useNavigation();
  const container = useNavigationContainerRef();
  useEffect(() => {
    if (!isWeb || !container.current) return undefined;
    return removeSparesFromHistory(container.current);
  }, [container]);

  useFocusEffect(
    useCallback(() => {
      const timer = setTimeout(() => {
        preloadBubbleThemes();
        const stack = navigation.getParent()?.getState() as StackState | undefined;
        if (stack?.preloadedRoutes.length === 0) router.prefetch('/chat');
      }, PRELOAD_DELAY_MS);
      // The router shows the preloaded screen when its route is pushed.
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
 * Removes spare chat screens from the states that the router restores when the user goes back in
 * the browser. Such a screen has shown a chat since then, and would show its old content in the
 * next chat. Returns a function that restores the router's own behaviour.
 */
function removeSparesFromHistory(container: NavigationContainerRef<ParamListBase>): () => void {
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
    // The router's types contain `preloadedRoutes` only for stacks.
  }) as AnyNavigationState;

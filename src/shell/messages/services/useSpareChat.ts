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
import { prepareChatStyles } from '@/chat';
import { isWeb } from '@/platform/device';
import { offerSpareChat } from '@/roles/openChat';

/** By then the list stands still. */
const PAUSE = 500;

type Stack = StackNavigationState<ParamListBase>;
type AnyState = NavigationState | PartialState<NavigationState>;

/**
 * Keeps the screen of the next chat ready out of sight, so that pressing a row has only to fill it.
 */
export function useSpareChat(): void {
  const navigation = useNavigation();
  const container = useNavigationContainerRef();
  useEffect(
    () => (isWeb && container.current ? leaveOutSpares(container.current) : undefined),
    [container],
  );
  useFocusEffect(
    useCallback(() => {
      const timer = setTimeout(() => {
        prepareChatStyles();
        const stack = navigation.getParent()?.getState() as Stack | undefined;
        if (stack?.preloadedRoutes.length === 0) router.prefetch('/chat');
      }, PAUSE);
      const withdraw = offerSpareChat((params) =>
        navigation.getParent()?.dispatch(StackActions.push('chat/index', params)),
      );
      return () => {
        clearTimeout(timer);
        withdraw();
      };
    }, [navigation]),
  );
}

/**
 * For the browser's steps the router remembers each page together with the spare one of that time.
 * That has been somebody's chat since: it must go, and not wait for the next chat as it was left.
 */
function leaveOutSpares(container: NavigationContainerRef<ParamListBase>): () => void {
  const { resetRoot } = container;
  container.resetRoot = (remembered) => resetRoot(remembered && withoutSpares(remembered));
  return () => {
    container.resetRoot = resetRoot;
  };
}

const withoutSpares = (root: AnyState): AnyState =>
  ({
    ...root,
    routes: root.routes.map((route) =>
      route.state?.type === 'stack'
        ? { ...route, state: { ...route.state, preloadedRoutes: [] } }
        : route,
    ),
  }) as AnyState;

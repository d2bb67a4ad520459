import type {
  NavigationContainerRef,
  NavigationState,
  ParamListBase,
  PartialState,
} from 'expo-router/react-navigation';

type AnyNavigationState = NavigationState | PartialState<NavigationState>;

/**
 * Prevents the router from restoring preloaded chat screens. When the user goes back in the
 * browser, the router restores an earlier navigation state, which can contain a preloaded screen
 * that a chat has used since then. The next chat would show the old content of that screen. Returns
 * a function that undoes this change of the router.
 *
 * Replaces an internal function of Expo Router. After an upgrade, check in a browser: open a chat,
 * go back with the browser's button, and open another chat. Its own messages must appear.
 */
export function excludeSpareScreensFromHistory(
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

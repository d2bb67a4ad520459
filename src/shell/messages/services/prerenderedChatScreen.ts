import { router } from 'expo-router';
import {
  StackActions,
  type NavigationContainerRef,
  type NavigationProp,
  type NavigationState,
  type ParamListBase,
  type PartialState,
  type StackNavigationState,
} from 'expo-router/react-navigation';

/*
 * Renders an empty chat screen in the background, the "spare" screen, and shows it when the user
 * opens a chat. Uses internals of Expo Router: the name of a screen in the navigation stack, and the
 * list of preloaded screens. If an upgrade changes them, chats still open, but more slowly.
 */

type AnyNavigationState = NavigationState | PartialState<NavigationState>;
type StackNavigation = NavigationProp<ParamListBase>;

const CHAT_URL = '/chat';
const CHAT_SCREEN_NAME = 'chat/index';

/**
 * Renders an empty chat screen in the background, so that the next chat opens faster. Does nothing
 * if there already is such a screen.
 */
export function prerenderChatScreen(stack: StackNavigation): void {
  const { preloadedRoutes } = stack.getState() as StackNavigationState<ParamListBase>;
  if (preloadedRoutes.length === 0) router.prefetch(CHAT_URL);
}

/**
 * Opens a chat in the empty screen that was rendered in advance. Uses the name of the screen,
 * because the router would ignore the prepared screen if the chat was opened by its URL.
 */
export const openChatInPrerenderedScreen = (stack: StackNavigation, params: object): void =>
  stack.dispatch(StackActions.push(CHAT_SCREEN_NAME, params));

/**
 * Removes prerendered chat screens from the state that the router restores. Otherwise, the next
 * chat could open in a screen that still shows another chat.
 *
 * Replaces an internal function of Expo Router. After an upgrade, check in a browser: open a chat,
 * go back with the browser's button, and open another chat. Its own messages must appear.
 */
export function skipPrerenderedScreensOnBrowserBack(
  container: NavigationContainerRef<ParamListBase>,
): () => void {
  const { resetRoot } = container;
  container.resetRoot = (state) => resetRoot(state && removePrerenderedScreens(state));
  return () => {
    container.resetRoot = resetRoot;
  };
}

const removePrerenderedScreens = (root: AnyNavigationState): AnyNavigationState =>
  ({
    ...root,
    routes: root.routes.map((route) =>
      route.state?.type === 'stack'
        ? { ...route, state: { ...route.state, preloadedRoutes: [] } }
        : route,
    ),
    // Use a cast, because the router's types allow `preloadedRoutes` only for stack navigators.
  }) as AnyNavigationState;

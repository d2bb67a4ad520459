import type { NavigationProp, ParamListBase } from 'expo-router/react-navigation';

const CHAT_ROUTE = 'chat/index';

/**
 * Replaces the open screen of a chat by a new one, without its old state, and closes the screens
 * above it.
 */
export function reopenChat(navigation: NavigationProp<ParamListBase>, id: string): void {
  const state = navigation.getState();
  const chatIndex = state.routes.findIndex(({ name, params }) => {
    // The navigator does not know the type of each route's parameters.
    const chatId = (params as { id?: string } | undefined)?.id;
    return name === CHAT_ROUTE && chatId === id;
  });
  const routesBelow = state.routes.slice(0, chatIndex < 0 ? state.index : chatIndex);
  // The navigator gives the new route a key, which the type of its state requires.
  navigation.reset({
    ...state,
    routes: [...routesBelow, { name: CHAT_ROUTE, params: { id } }],
    index: routesBelow.length,
  } as typeof state);
}

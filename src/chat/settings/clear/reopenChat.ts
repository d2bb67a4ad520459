import type { NavigationProp, ParamListBase } from 'expo-router/react-navigation';

const CHAT_ROUTE = 'chat/index';

/**
 * Replaces the open screen of a chat by a new one without the old state, and closes the screens
 * above it.
 */
export function reopenChat(navigation: NavigationProp<ParamListBase>, id: string): void {
  const state = navigation.getState();
  const chatIndex = state.routes.findIndex(({ name, params }) => {
    // The type of the navigator's state does not contain the parameters of each route.
    const chatId = (params as { id?: string } | undefined)?.id;
    return name === CHAT_ROUTE && chatId === id;
  });
  const routesBelow = state.routes.slice(0, chatIndex < 0 ? state.index : chatIndex);
  // The type requires a key for the new route, but the navigator adds that key itself.
  navigation.reset({
    ...state,
    routes: [...routesBelow, { name: CHAT_ROUTE, params: { id } }],
    index: routesBelow.length,
  } as typeof state);
}

import type { NavigationProp, ParamListBase } from 'expo-router/react-navigation';

const CHAT_ROUTE = 'chat/index';

/**
 * Closes all screens above a chat, and replaces the chat's screen with a new one that has no old
 * state.
 */
export function reopenChat(navigation: NavigationProp<ParamListBase>, id: string): void {
  const state = navigation.getState();
  const chatIndex = state.routes.findIndex(({ name, params }) => {
    // The type of the navigation state does not contain the route parameters, so they need a cast.
    const chatId = (params as { id?: string } | undefined)?.id;
    return name === CHAT_ROUTE && chatId === id;
  });
  const routesBelow = state.routes.slice(0, chatIndex < 0 ? state.index : chatIndex);
  // Leave out the route's key, so that the navigator mounts a new screen. The cast is necessary
  // because the type requires a key.
  navigation.reset({
    ...state,
    routes: [...routesBelow, { name: CHAT_ROUTE, params: { id } }],
    index: routesBelow.length,
  } as typeof state);
}

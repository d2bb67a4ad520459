import type { NavigationProp, ParamListBase } from 'expo-router/react-navigation';

const CHAT = 'chat/index';

/**
 * Opens a chat anew in its place, without the screens that were above it. What the old one holds
 * goes with it.
 */
export function reopenChat(navigation: NavigationProp<ParamListBase>, id: string): void {
  const state = navigation.getState();
  const place = state.routes.findIndex(
    ({ name, params }) => name === CHAT && (params as { id?: string } | undefined)?.id === id,
  );
  const below = state.routes.slice(0, place < 0 ? state.index : place);
  navigation.reset({
    ...state,
    routes: [...below, { name: CHAT, params: { id } }],
    index: below.length,
  } as typeof state);
}

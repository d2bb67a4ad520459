import { router, useNavigation } from 'expo-router';
import { openChat } from '@/roles/openChat';

/** The name under which the router knows the chat screen, from `src/app/chat/index.tsx`. */
const CHAT_ROUTE_NAME = 'chat/index';

/**
 * Returns a function that goes back to the chat with a role, and closes all screens above the chat.
 * If the chat is not open, opens it in place of this screen.
 */
export function useReturnToChat(): (roleId: string) => void {
  const navigation = useNavigation();
  return (roleId) => {
    const isChatOpen = navigation.getState()?.routes.some(({ name }) => name === CHAT_ROUTE_NAME);
    if (isChatOpen) router.dismissTo({ pathname: '/chat', params: { id: roleId } });
    else void openChat(roleId, { replacesScreen: true });
  };
}

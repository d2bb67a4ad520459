import { openChat } from '@/roles';

/** Replaces a role's page with the chat. `id` is the id of the role in the user's own list. */
export const replaceRolePageWithChat = (id: string): void =>
  // With this value of `from`, the chat's back button opens the main screen with the tabs.
  void openChat(id, { from: 'discover-role/detail', replacesScreen: true });

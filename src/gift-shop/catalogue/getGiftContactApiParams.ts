import { getContacts } from '@/core/state';

/**
 * Returns the server's ids of a role and of the chat with the role. Returns undefined if the role
 * is not on the server.
 */
export function getGiftContactApiParams(contactId: string) {
  const { serverId: botId, cid } = getContacts().find(({ id }) => id === contactId) ?? {};
  return botId && cid ? { botId, cid } : undefined;
}

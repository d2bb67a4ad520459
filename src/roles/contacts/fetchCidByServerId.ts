import { logger } from '@/core/diagnostics';
import { batchImportMessages } from '@/store/sync';
import { BACKGROUND_REQUEST_OPTIONS } from './backgroundRequest';

/**
 * Resolves to the id of a new role's conversation. Never rejects: resolves to undefined if the
 * request fails, and `storeConversationIds` fetches the id later.
 */
export async function fetchCidByServerId(serverId?: string): Promise<string | undefined> {
  if (!serverId) return undefined;
  try {
    const { results } = await batchImportMessages(BACKGROUND_REQUEST_OPTIONS);
    return results?.find(({ botId }) => botId === serverId)?.cid;
  } catch (error) {
    logger.error('Failed to fetch cid for serverId:', error);
    return undefined;
  }
}

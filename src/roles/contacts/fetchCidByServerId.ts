import { logger } from '@/core/diagnostics';
import { batchImportMessages } from '@/store/sync';

/**
 * The conversation that the server has opened for a new role. Without an answer the chat is bound
 * to it at a later start.
 */
export async function fetchCidByServerId(serverId?: string): Promise<string | undefined> {
  if (!serverId) return undefined;
  try {
    const { results } = await batchImportMessages();
    return results?.find(({ botId }) => botId === serverId)?.cid;
  } catch (error) {
    logger.error('Failed to fetch cid for serverId:', error);
    return undefined;
  }
}

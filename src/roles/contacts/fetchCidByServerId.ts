import { logger } from '@/core/diagnostics';
import { batchImportMessages } from '@/store/sync';
import { IN_THE_BACKGROUND } from './backgroundRequest';

/**
 * The conversation that the server has opened for a new role. Without an answer the chat is bound
 * to it a little later.
 */
export async function fetchCidByServerId(serverId?: string): Promise<string | undefined> {
  if (!serverId) return undefined;
  try {
    const { results } = await batchImportMessages(IN_THE_BACKGROUND);
    return results?.find(({ botId }) => botId === serverId)?.cid;
  } catch (error) {
    logger.error('Failed to fetch cid for serverId:', error);
    return undefined;
  }
}

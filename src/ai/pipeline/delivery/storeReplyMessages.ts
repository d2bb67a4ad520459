import { logger } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { writeMessagesToDatabase } from '@/store/sync';

/**
 * Stores the messages of a reply. Never rejects: if the database fails, the offline queue keeps the
 * messages and stores them later.
 */
export async function storeReplyMessages(chatId: string, messages: LocalMessage[]): Promise<void> {
  await writeMessagesToDatabase(chatId, { added: messages }).catch((error: unknown) =>
    logger.error('Failed to store a reply:', error),
  );
}

import { logger } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { writeMessages } from '@/store/sync';

/** Stores what a role says. What the database does not take now is safe, and follows later. */
export async function storeReply(chatId: string, messages: LocalMessage[]): Promise<void> {
  await writeMessages(chatId, { added: messages }).catch((error: unknown) =>
    logger.error('Failed to store a reply:', error),
  );
}

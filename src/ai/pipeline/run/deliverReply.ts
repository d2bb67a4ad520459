import { logger } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { persistRoleRecallThoughts } from '@/store/sync';
import { filterPendingTransferMessages } from '../../behaviours/pendingMessages';
import { deleteMessagesFromAllSources } from '../delivery/deleteMessages';
import { updateListStateForMessage } from '../delivery/listState';
import type { ReplyRun } from './ReplyRun';

async function storeMessages(chatId: string, messages: LocalMessage[]): Promise<void> {
  if (!shouldUseDatabase(chatId)) return;
  try {
    await MessageRepository.insertBatch(chatId, messages);
  } catch (error) {
    // The user may still read them, and the upload keeps them too.
    logger.error('Failed to store a reply:', error);
  }
}

function withdrawReplaced({ chat, contact, input, options }: ReplyRun): void {
  const { replaces = [] } = options;
  const ids = replaces.map(({ id }) => id);
  chat.stopShowing(ids);
  deleteMessagesFromAllSources(ids, contact.id, chat.setMessages, replaces);
  const transfers = filterPendingTransferMessages(replaces);
  if (transfers.length === 0) return;
  input.updateContactPendingTransfers({
    type: 'delete',
    deletePendingTransferMessages: transfers,
  });
}

/**
 * Stores the messages of a run and shows them one after another; the last one ends the run. No
 * bubble waits for the upload, but all wait for the store: what was seen must not be lost.
 */
export async function deliverReply(run: ReplyRun, messages: LocalMessage[]): Promise<void> {
  const { chat, contact, input, options } = run;
  if (messages.length === 0) {
    run.finish();
    return;
  }
  persistRoleRecallThoughts(contact.id, messages);
  await run.during(storeMessages(contact.id, messages));
  options.onStored?.();
  withdrawReplaced(run);
  void input.syncMultipleMessages(messages);
  chat.display(run.id, messages, (message) => {
    if (run.isOutlived) return;
    chat.append(message);
    updateListStateForMessage(message, contact.id, input.profile.id);
  });
}

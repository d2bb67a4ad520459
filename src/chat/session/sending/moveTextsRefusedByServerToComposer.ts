import { reportError } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { parseMessageContent, type LocalMessage } from '@/model';
import { toast } from '@/platform/toast';
import type { ChatController } from '../ChatController';
import { moveTextsToComposer } from './moveTextsToComposer';
import { readStoredMessages } from './storeMessages';

/**
 * Moves texts back to the composer if the server has refused their upload, because another upload
 * would fail, too. Never rejects: if the database fails, the texts stay in the list.
 */
export async function moveTextsRefusedByServerToComposer(
  chat: ChatController,
  messages: LocalMessage[],
): Promise<void> {
  const { chatId } = chat;
  try {
    const stored = await readStoredMessages(chatId, messages);
    const moved = await moveTextsToComposer(chat, stored.filter(isTextRefusedByServer));
    if (moved.length > 0) toast.error(i18n.t('发送失败，重试'), { id: 'refused-text' });
  } catch (error) {
    reportError(error, { module: 'textChecks', operation: 'moveRefusedUploads', chatId });
  }
}

/**
 * Whether the server has refused a new text. Refused edits do not count, because their messages are
 * still on the server (and have a `serverMessageId`).
 */
const isTextRefusedByServer = ({
  role,
  content,
  syncStatus,
  serverMessageId,
}: LocalMessage): boolean =>
  role === 'user' &&
  syncStatus === 'failed' &&
  !serverMessageId &&
  parseMessageContent(content).type === 'text';

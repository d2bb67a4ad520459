import { reportError } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { atomStore } from '@/core/state';
import { parseMessageContent, type LocalMessage } from '@/model';
import { toast } from '@/platform/toast';
import { imeCompositionHandler } from '@/platform/text-composition';
import type { ChatController } from '../ChatController';
import { deleteMessagesFromDeviceOnly, readStoredMessages } from './storeMessages';
import { getTextWithoutQuote } from './textContent';

/**
 * Moves texts from the message list to the composer, after moderation or the server has refused
 * them. Resolves to the moved messages. If the chat is closed, does nothing: the texts are moved
 * when the chat opens.
 */
export async function moveTextsToComposer(
  openChat: ChatController,
  refused: LocalMessage[],
): Promise<LocalMessage[]> {
  if (refused.length === 0) return [];
  // Wait, because putting texts into the composer would interrupt the word that the user is typing.
  await imeCompositionHandler.waitForFinishedWord();
  if (openChat.session.aborted) return [];
  const chat = openChat.latest;
  const shown = chat.isOnScreen() ? chat.getView().messages : [];
  // Skip texts that the user has edited or deleted since they were sent.
  const returned = refused.filter((text) =>
    shown.some(({ id, content }) => id === text.id && content === text.content),
  );
  if (returned.length === 0) return [];
  deleteMessagesFromDeviceOnly(
    chat,
    returned.map(({ id }) => id),
  );
  chat.refusedTexts.add(new Map(returned.map((text) => [text.id, getTextWithoutQuote(text)])));
  // The composer has room for only one quote, so restore the last one, unless the user has already
  // chosen another.
  const quotes = returned.map(({ content }) => parseMessageContent(content).quotedMessage);
  const lastQuote = quotes.findLast(Boolean);
  if (lastQuote) atomStore.set(chat.quote, (chosen) => chosen ?? lastQuote);
  return returned;
}

/** Whether this is a new text of the user that the server has refused to store. */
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

/**
 * Moves texts back to the composer if they passed moderation, but the server has refused their
 * upload. Another upload would fail, too. Never rejects: if the database fails, the texts stay in
 * the list, where the user can send them again.
 */
export async function moveTextsRefusedByServerToComposer(
  chat: ChatController,
  messages: LocalMessage[],
): Promise<void> {
  const { chatId } = chat;
  try {
    const stored = await readStoredMessages(chatId, messages);
    const returned = await moveTextsToComposer(chat, stored.filter(isTextRefusedByServer));
    if (returned.length > 0) toast.error(i18n.t('发送失败，重试'), { id: 'refused-text' });
  } catch (error) {
    reportError(error, { module: 'textChecks', operation: 'moveRefusedUploads', chatId });
  }
}

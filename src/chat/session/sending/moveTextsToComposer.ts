import { i18n } from '@/core/i18n';
import { store } from '@/core/state';
import { parseMessageContent, type LocalMessage } from '@/model';
import { toast } from '@/platform/toast';
import { textComposition } from '@/platform/typing';
import type { OpenChat } from '../OpenChat';
import { removeLocalMessages } from './storeMessages';
import { readStoredMessages } from './uploads';

/** Returns the text that the user has written, without the quote and other stored fields. */
export function getWrittenText({ content }: LocalMessage): string {
  const action = parseMessageContent(content);
  return (action.type === 'text' && action.content) || content;
}

/**
 * Moves texts that moderation or the server has refused from the list of messages to the composer.
 * Returns the moved messages. If the chat is closed, does nothing: the texts are moved when the
 * chat opens.
 *
 * First call `textComposition.waitForFinishedWord`. Otherwise the change would interrupt the word
 * that the user is typing.
 */
export function moveTextsToComposer(chat: OpenChat, refused: LocalMessage[]): LocalMessage[] {
  const shown = chat.isOnScreen() ? chat.getView().messages : [];
  // Leave out texts that the user has edited or deleted meanwhile.
  const returned = refused.filter((text) =>
    shown.some(({ id, content }) => id === text.id && content === text.content),
  );
  if (returned.length === 0) return [];
  removeLocalMessages(
    chat,
    returned.map(({ id }) => id),
  );
  chat.returnedTexts.add(new Map(returned.map((text) => [text.id, getWrittenText(text)])));
  const quotes = returned.map(({ content }) => parseMessageContent(content).quotedMessage);
  const lastQuote = quotes.findLast(Boolean);
  if (lastQuote) store.set(chat.quote, (chosen) => chosen ?? lastQuote);
  return returned;
}

/**
 * Moves texts back to the composer if they passed moderation, but the server has refused their
 * upload. Another upload would fail, too.
 */
export async function moveRefusedUploadsToComposer(
  chat: OpenChat,
  messages: LocalMessage[],
): Promise<void> {
  const stored = await readStoredMessages(chat, messages);
  const refused = stored.filter(
    ({ role, content, syncStatus, serverMessageId }) =>
      role === 'user' &&
      syncStatus === 'failed' &&
      !serverMessageId &&
      parseMessageContent(content).type === 'text',
  );
  if (refused.length === 0 || !chat.isOnScreen()) return;
  toast.error(i18n.t('发送失败，重试'), { id: 'refused-text' });
  await textComposition.waitForFinishedWord();
  moveTextsToComposer(chat, refused);
}

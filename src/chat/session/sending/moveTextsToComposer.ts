import { atomStore } from '@/core/state';
import { parseMessageContent, type LocalMessage } from '@/model';
import { imeCompositionHandler } from '@/platform/text-composition';
import type { ChatController } from '../ChatController';
import { deleteMessagesFromDeviceOnly } from './storeMessages';
import { getTextWithoutQuote } from './textContent';

/**
 * Resolves to the moved messages. Moves nothing if the chat is closed. When the chat opens, texts
 * refused by moderation are moved, and texts refused by the server are shown as failed.
 */
export async function moveTextsToComposer(
  chat: ChatController,
  refused: LocalMessage[],
): Promise<LocalMessage[]> {
  if (refused.length === 0) return [];
  // Wait, because putting texts into the composer would interrupt the word that the user is typing.
  await imeCompositionHandler.waitForFinishedWord();
  // The user may have left the chat or opened it again on another screen.
  const screen = chat.topmost;
  if (!screen.isOnScreen()) return [];
  // Skip texts that the user has edited or deleted since they were sent.
  const moved = refused.filter((text) =>
    screen.getView().messages.some(({ id, content }) => id === text.id && content === text.content),
  );
  if (moved.length === 0) return [];
  const movedIds = moved.map(({ id }) => id);
  screen.refusedTexts.add(new Map(moved.map((text) => [text.id, getTextWithoutQuote(text)])));
  deleteMessagesFromDeviceOnly(screen, movedIds);
  // The composer has room for only one quote, so restore the last one, unless the user has already
  // chosen another.
  const quotes = moved.map(({ content }) => parseMessageContent(content).quotedMessage);
  const lastQuote = quotes.findLast(Boolean);
  if (lastQuote) atomStore.set(screen.quote, (chosen) => chosen ?? lastQuote);
  return moved;
}

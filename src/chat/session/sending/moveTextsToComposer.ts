import { atomStore } from '@/core/state';
import { parseMessageContent, type LocalMessage } from '@/model';
import { imeCompositionHandler } from '@/platform/text-composition';
import type { ChatController } from '../ChatController';
import { deleteMessagesFromDeviceOnly } from './storeMessages';
import { getTextWithoutQuote } from './textContent';

/**
 * Moves refused texts from the message list back to the composer, where the user can change them.
 * Resolves to the moved messages. If the chat is closed, moves nothing: the texts stay in the list,
 * and are moved when the chat opens.
 */
export async function moveTextsToComposer(
  chat: ChatController,
  refused: LocalMessage[],
): Promise<LocalMessage[]> {
  if (refused.length === 0) return [];
  // Wait, because putting texts into the composer would interrupt the word that the user is typing.
  await imeCompositionHandler.waitForFinishedWord();
  // The user may have left the chat or opened it again on another screen.
  const screen = chat.latest;
  return screen.isOnScreen() ? moveTextsToComposerOf(screen, refused) : [];
}

function moveTextsToComposerOf(screen: ChatController, refused: LocalMessage[]): LocalMessage[] {
  // Skip texts that the user has edited or deleted since they were sent.
  const moved = refused.filter((text) =>
    screen.getView().messages.some(({ id, content }) => id === text.id && content === text.content),
  );
  if (moved.length === 0) return [];
  screen.refusedTexts.add(new Map(moved.map((text) => [text.id, getTextWithoutQuote(text)])));
  deleteMessagesFromDeviceOnly(
    screen,
    moved.map(({ id }) => id),
  );
  // The composer has room for only one quote, so restore the last one, unless the user has already
  // chosen another.
  const quotes = moved.map(({ content }) => parseMessageContent(content).quotedMessage);
  const lastQuote = quotes.findLast(Boolean);
  if (lastQuote) atomStore.set(screen.quote, (chosen) => chosen ?? lastQuote);
  return moved;
}

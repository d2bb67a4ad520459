import { isAwaitingModeration } from '@/ai';
import { reportError } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { createTaskQueue } from '@/platform/queue';
import type { ChatController } from '../ChatController';
import { applyModerationVerdicts, type ModeratedText } from './applyModerationVerdicts';
import { moderateText } from './moderateText';

/*
 * Moderation of the user's texts. A text is shown and stored immediately, so that it cannot get
 * lost, but is uploaded only after it has passed moderation. Moderation may have to wait for the
 * network or a restart. A text that fails moderation is moved back to the composer.
 */

/** Ids of texts whose verdict is not applied yet. Prevents moderating a text twice. */
const textIdsInProgress = new Set<string>();

/**
 * For each chat, a queue that applies the verdicts in the order in which the texts were sent, so
 * that the texts are also uploaded in this order.
 */
const verdictQueuesByChat = new Map<string, ReturnType<typeof createTaskQueue>>();

function runInOrder<Result>(chatId: string, work: () => Promise<Result>): Promise<Result> {
  const queue = verdictQueuesByChat.get(chatId) ?? createTaskQueue();
  verdictQueuesByChat.set(chatId, queue);
  return queue(work);
}

const doNothing = async (): Promise<void> => undefined;

/** Resolves when the running moderation of the chat's texts has finished. */
export const waitForModeration = (chatId: string): Promise<void> => runInOrder(chatId, doNothing);

/**
 * Sends the new texts among `messages` to moderation, uploads approved texts, and moves refused
 * texts back to the composer. Skips texts that are already being moderated. Never rejects.
 */
export const moderateTexts = (
  chat: ChatController,
  messages = chat.getView().messages,
): Promise<void> => runAfterModeratingTexts(chat, doNothing, messages);

/**
 * Does the same as `moderateTexts`, then calls `work`. If texts were moderated, the next texts of
 * the chat are approved only after `work` has ended. Until then, `work` can mark pending replies as
 * being fetched, so that the next approval does not cancel them.
 */
export async function runAfterModeratingTexts<Result>(
  chat: ChatController,
  work: () => Promise<Result>,
  messages = chat.getView().messages,
): Promise<Result> {
  const texts = messages.filter(
    (text) => isAwaitingModeration(text) && !textIdsInProgress.has(text.id),
  );
  if (texts.length === 0) return work();
  texts.forEach(({ id }) => textIdsInProgress.add(id));
  // Request all verdicts at once, but apply them in order.
  const moderation = Promise.all(
    texts.map(async (text): Promise<ModeratedText> => ({
      text,
      verdict: await moderateText(text),
    })),
  );
  return runInOrder(chat.chatId, async () => {
    const moderated = await moderation;
    await finishModeration(chat, moderated);
    return work();
  });
}

/** Never rejects. */
async function finishModeration(chat: ChatController, moderated: ModeratedText[]): Promise<void> {
  let editedTexts: LocalMessage[] = [];
  try {
    editedTexts = await applyModerationVerdicts(chat, moderated);
  } catch (error) {
    reportError(error, { module: 'textChecks', operation: 'settle', chatId: chat.chatId });
  } finally {
    moderated.forEach(({ text }) => textIdsInProgress.delete(text.id));
  }
  if (editedTexts.length > 0) void moderateTexts(chat, editedTexts);
}

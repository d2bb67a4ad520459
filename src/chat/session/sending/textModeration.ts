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
 * texts back to the composer. Skips texts that an earlier call is still moderating. Never rejects.
 */
export const moderateTexts = (
  chat: ChatController,
  messages = chat.getView().messages,
): Promise<void> => runAfterModeratingTexts(chat, doNothing, messages);

/**
 * Does the same as `moderateTexts`, then calls `work`. The next texts of the chat are approved only
 * after `work` has ended, because their approval would cancel pending replies that `work` has not
 * requested yet. `work` must not call `waitForModeration`, which would wait for `work` itself.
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
  const moderation = Promise.all(texts.map(moderate));
  return runInOrder(chat.chatId, async () => {
    const editedTexts = await applyVerdicts(chat, moderation);
    texts.forEach(({ id }) => textIdsInProgress.delete(id));
    void moderateTexts(chat, editedTexts);
    return work();
  });
}

const moderate = async (text: LocalMessage): Promise<ModeratedText> => ({
  text,
  verdict: await moderateText(text),
});

/** Resolves to the texts that must be moderated again. Never rejects. */
async function applyVerdicts(
  chat: ChatController,
  moderation: Promise<ModeratedText[]>,
): Promise<LocalMessage[]> {
  try {
    const moderated = await moderation;
    const { editedTexts } = await applyModerationVerdicts(chat, moderated);
    return editedTexts;
  } catch (error) {
    reportError(error, { module: 'textChecks', operation: 'settle', chatId: chat.chatId });
    return [];
  }
}

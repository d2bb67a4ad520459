import { isAwaitingModeration } from '@/ai';
import { isRejectedByServer } from '@/core/api';
import { reportError } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { createTaskQueue } from '@/platform/queue';
import { toast } from '@/platform/toast';
import type { ChatController } from '../ChatController';
import { moveTextsToComposer } from './moveTextsToComposer';
import { readStoredMessages } from './storeMessages';
import { getTextWithoutQuote } from './textContent';
import { uploadMessagesApprovedByModeration } from './uploadMessagesApprovedByModeration';
import { showMessagesAsWaitingForUpload } from './uploadStates';

/*
 * Moderation of the user's texts. A text is shown and stored immediately, so that it cannot get
 * lost, but is uploaded only after it has passed moderation. Moderation may have to wait for the
 * network or a restart. A text that fails moderation is moved back to the composer.
 */

/** "unknown": moderation could not be reached, so the text is checked again later. */
type ModerationVerdict = 'approved' | 'refused' | 'unknown';

interface ModeratedText {
  /**
   * The message as it was sent to moderation. If the user has edited the message since, the verdict
   * does not apply.
   */
  text: LocalMessage;
  verdict: ModerationVerdict;
}

/**
 * Ids of texts that are being moderated, uploaded or returned to the composer. Prevents moderating
 * a text twice.
 */
const textIdsBeingModerated = new Set<string>();

/**
 * Sends the new texts among `messages` to moderation, uploads approved texts, and moves refused
 * texts back to the composer. Skips texts that are already being moderated. Never rejects.
 */
export const moderateTexts = (
  chat: ChatController,
  messages = chat.getView().messages,
): Promise<void> => runAfterModeratingTexts(chat, async () => undefined, messages);

/**
 * Does the same as `moderateTexts`, then calls `work` and returns its result.
 *
 * When a text is approved, the pending replies to older texts are removed, unless the app has begun
 * to fetch them. To keep the replies to the texts of this call, `work` can mark them as being
 * fetched: texts that the user sends later are approved only after `work` has ended.
 */
export async function runAfterModeratingTexts<Result>(
  chat: ChatController,
  work: () => Promise<Result>,
  messages = chat.getView().messages,
): Promise<Result> {
  const texts = messages.filter(
    (text) => isAwaitingModeration(text) && !textIdsBeingModerated.has(text.id),
  );
  if (texts.length === 0) return work();
  texts.forEach(({ id }) => textIdsBeingModerated.add(id));
  // All texts are moderated at the same time, but their results are applied in order, so that they
  // are uploaded in order.
  const moderation = Promise.all(texts.map(moderateText));
  return runInOrder(chat.chatId, async () => {
    await applyModerationResults(chat, texts, moderation);
    return work();
  });
}

/**
 * For each chat, a queue that applies the results of moderation in the order in which the texts
 * were sent.
 */
const moderationQueuesByChat = new Map<string, ReturnType<typeof createTaskQueue>>();

/** Runs `work` after all earlier work for the same chat has ended, even if that has failed. */
function runInOrder<Result>(chatId: string, work: () => Promise<Result>): Promise<Result> {
  const queue = moderationQueuesByChat.get(chatId) ?? createTaskQueue();
  moderationQueuesByChat.set(chatId, queue);
  return queue(work);
}

/** Resolves when the running moderation of the chat's texts has finished. */
export const waitForModeration = (chatId: string): Promise<void> =>
  runInOrder(chatId, async () => undefined);

/**
 * The contents of texts that moderation has refused, by message id. Refused texts are moved to the
 * composer. If the chat is closed, they are moved when it opens again, and this record prevents the
 * app from sending them to moderation a second time.
 */
const refusedContentsById = new Map<string, string>();

const isRefusedByModeration = ({ id, content }: LocalMessage): boolean =>
  refusedContentsById.get(id) === content;

/** Never rejects. */
async function moderateText(text: LocalMessage): Promise<ModeratedText> {
  if (isRefusedByModeration(text)) return { text, verdict: 'refused' };
  const isOnline = await isConnected();
  if (!isOnline) return { text, verdict: 'unknown' };
  try {
    const { isApproved } = await checkText(getTextWithoutQuote(text), 'CHAT_INPUT');
    if (isApproved) return { text, verdict: 'approved' };
    refusedContentsById.set(text.id, text.content);
    return { text, verdict: 'refused' };
  } catch (error) {
    // Show no error here: if the server has refused the text, the API client has already shown the
    // reason.
    return { text, verdict: isRejectedByServer(error) ? 'refused' : 'unknown' };
  }
}

/** Waits for the results of the moderation, and applies them. Never rejects. */
async function applyModerationResults(
  chat: ChatController,
  texts: LocalMessage[],
  moderation: Promise<ModeratedText[]>,
): Promise<void> {
  let editedTexts: LocalMessage[] = [];
  try {
    const moderated = await moderation;
    await moveUnsafeTextsToComposer(chat, moderated);
    // If the chat is closed, its controller may not have the user's latest edits, so read the texts
    // from the device.
    const current = chat.isOnScreen()
      ? chat.getView().messages
      : await readStoredMessages(chat.chatId, texts);
    if (chat.session.aborted) return;
    const { approved, unchecked, edited } = splitTextsByModerationResult(moderated, current);
    editedTexts = edited;
    showMessagesAsWaitingForUpload(chat, unchecked);
    // This call immediately marks the texts as approved. Do not add an `await` between
    // `splitTextsByModerationResult` and this call. The user could edit a text in the meantime, and
    // the new text would be uploaded without moderation.
    await uploadMessagesApprovedByModeration(chat, approved);
  } catch (error) {
    const { chatId } = chat;
    reportError(error, { module: 'textChecks', operation: 'settle', chatId });
  } finally {
    texts.forEach(({ id }) => textIdsBeingModerated.delete(id));
  }
  // Do not request replies here. If the chat is open, the reply is requested as soon as the list
  // shows the text as approved. If the chat is closed, the reply is requested when the chat is next
  // opened.
  if (editedTexts.length > 0) void moderateTexts(chat, editedTexts);
}

async function moveUnsafeTextsToComposer(
  chat: ChatController,
  moderated: ModeratedText[],
): Promise<void> {
  const refused = moderated.filter(({ verdict }) => verdict === 'refused');
  const returned = await moveTextsToComposer(
    chat,
    refused.map(({ text }) => text),
  );
  if (returned.some(isRefusedByModeration)) toast.error(i18n.t('内容包含敏感词，请修改后重试'));
}

interface TextsAfterModeration {
  approved: LocalMessage[];
  /** Texts that could not be moderated. */
  unchecked: LocalMessage[];
  /** The new versions of texts that the user has edited while they were being moderated. */
  edited: LocalMessage[];
}

/**
 * Splits moderated texts into approved, unchecked and edited texts. Leaves out refused texts, and
 * texts that the user has deleted.
 */
function splitTextsByModerationResult(
  moderated: ModeratedText[],
  currentMessages: LocalMessage[],
): TextsAfterModeration {
  const currentTexts = new Map(
    currentMessages.filter(isAwaitingModeration).map((text) => [text.id, text]),
  );
  const result: TextsAfterModeration = { approved: [], unchecked: [], edited: [] };
  for (const { text, verdict } of moderated) {
    const current = currentTexts.get(text.id);
    if (!current) continue;
    if (current.content !== text.content) result.edited.push(current);
    else if (verdict === 'approved') result.approved.push(text);
    else if (verdict === 'unknown') result.unchecked.push(text);
  }
  return result;
}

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
import type { PendingReply } from '../replies/pendingReplies';
import { moveTextsToComposer } from './moveTextsToComposer';
import { getTextWithoutQuote } from './textContent';
import { uploadMessagesApprovedByModeration } from './uploadMessagesApprovedByModeration';
import { readMessagesFromDatabase } from './uploads';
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

interface ModerationOptions {
  /** The messages to check for new texts. By default, all messages that the chat shows. */
  messages?: LocalMessage[];
  /**
   * Called when the texts are moderated, to decide which replies to request. Later texts must wait
   * until this function has finished, because the role would otherwise reply only to the newest
   * text.
   */
  claimReplies?: () => Promise<PendingReply[]>;
}

/**
 * Ids of texts that are being moderated, uploaded or returned to the composer. Prevents moderating
 * a text twice.
 */
const textIdsBeingModerated = new Set<string>();

/**
 * Sends new texts to moderation, uploads approved texts, and moves refused texts back to the input
 * field. Then resolves to the result of `claimReplies`: the role's replies that the caller must now
 * request.
 */
export async function moderateTexts(
  chat: ChatController,
  { messages = chat.getView().messages, claimReplies = async () => [] }: ModerationOptions = {},
): Promise<PendingReply[]> {
  const texts = messages.filter(
    (text) => isAwaitingModeration(text) && !textIdsBeingModerated.has(text.id),
  );
  if (texts.length === 0) return claimReplies();
  texts.forEach(({ id }) => textIdsBeingModerated.add(id));
  // All texts are moderated at the same time, but their results are applied in order, so that they
  // are uploaded in order.
  const moderation = Promise.all(texts.map(moderateText));
  return runInOrder(chat.chatId, async () => {
    await applyModerationResultsWhenReady(chat, texts, moderation);
    return claimReplies();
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

/** Resolves when all texts of the chat that are being moderated have their results. */
export const waitForModeration = (chatId: string): Promise<void> =>
  runInOrder(chatId, async () => undefined);

/**
 * Texts that moderation has refused, by message id. If the chat is closed, a refused text stays in
 * the chat until the user opens it. Because of this record, moderation does not check the text
 * again.
 */
const refusedContentsById = new Map<string, string>();

const isRefusedByModeration = ({ id, content }: LocalMessage): boolean =>
  refusedContentsById.get(id) === content;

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
async function applyModerationResultsWhenReady(
  chat: ChatController,
  texts: LocalMessage[],
  moderation: Promise<ModeratedText[]>,
): Promise<void> {
  let hasEditedTexts = false;
  try {
    const moderated = await moderation;
    await moveUnsafeTextsToComposer(chat, moderated);
    // If the chat is closed, its controller may not have the user's latest edits, so read the texts
    // from the device.
    if (!chat.isOnScreen()) chat.setMessages(await readMessagesFromDatabase(chat, texts));
    if (chat.session.aborted) return;
    const applied = applyModerationVerdicts(chat, moderated);
    hasEditedTexts = applied.hasEditedTexts;
    await applied.uploadStart;
  } catch (error) {
    const { chatId } = chat;
    reportError(error, { module: 'textChecks', operation: 'settle', chatId });
  } finally {
    texts.forEach(({ id }) => textIdsBeingModerated.delete(id));
  }
  if (hasEditedTexts) void moderateTexts(chat);
}

async function moveUnsafeTextsToComposer(
  chat: ChatController,
  moderated: ModeratedText[],
): Promise<void> {
  const returned = await moveTextsToComposer(chat, selectTextsByVerdict(moderated, 'refused'));
  if (returned.some(isRefusedByModeration)) toast.error(i18n.t('内容包含敏感词，请修改后重试'));
}

const selectTextsByVerdict = (
  moderated: ModeratedText[],
  verdict: ModerationVerdict,
): LocalMessage[] =>
  moderated.filter((result) => result.verdict === verdict).map(({ text }) => text);

interface AppliedModerationVerdicts {
  /**
   * Whether the user has edited a text while it was being moderated. The new text must be
   * moderated, too.
   */
  hasEditedTexts: boolean;
  /** Resolves when the upload of the approved texts has started. */
  uploadStart: Promise<void>;
}

/**
 * Uploads the approved texts, and marks texts that could not be moderated. Leaves out texts that the
 * user has deleted.
 *
 * This function must stay synchronous. Otherwise the user could edit an approved text before its
 * upload, and the new text would be uploaded without moderation.
 */
function applyModerationVerdicts(
  chat: ChatController,
  moderated: ModeratedText[],
): AppliedModerationVerdicts {
  const { messages } = chat.getView();
  const currentTexts = new Map(
    messages.filter(isAwaitingModeration).map((text) => [text.id, text]),
  );
  const existing = moderated.filter(({ text }) => currentTexts.has(text.id));
  const unedited = existing.filter(
    ({ text }) => currentTexts.get(text.id)?.content === text.content,
  );
  showMessagesAsWaitingForUpload(chat, selectTextsByVerdict(unedited, 'unknown'));
  return {
    hasEditedTexts: unedited.length < existing.length,
    uploadStart: uploadMessagesApprovedByModeration(
      chat,
      selectTextsByVerdict(unedited, 'approved'),
    ),
  };
}

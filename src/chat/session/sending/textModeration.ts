import { isAwaitingModeration } from '@/ai';
import { isRejectedByServer } from '@/core/api';
import { reportError } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { toast } from '@/platform/toast';
import { textComposition } from '@/platform/typing';
import type { OpenChat } from '../OpenChat';
import { getWrittenText, moveTextsToComposer } from './moveTextsToComposer';
import { uploadApprovedTexts } from './uploadApprovedTexts';
import { readStoredMessages } from './uploads';
import { markMessagesStalled } from './uploadStates';

/*
 * Moderation of the user's texts. A text is shown and stored immediately, so that it cannot get
 * lost, but is uploaded only after it has passed moderation. Moderation may have to wait for the
 * network or a restart. A text that fails moderation is moved back to the composer.
 */

/** "unknown": moderation could not be reached, so the text is checked again later. */
type ModerationVerdict = 'approved' | 'refused' | 'unknown';

interface ModeratedText {
  /** The message as it was when its moderation began. */
  text: LocalMessage;
  verdict: ModerationVerdict;
}

interface TextsByVerdict extends Record<ModerationVerdict, LocalMessage[]> {
  /**
   * Whether the user has edited texts during their moderation. The caller must have these texts
   * moderated again.
   */
  hasEditedTexts: boolean;
}

/**
 * Ids of texts that are being moderated, uploaded or returned to the composer. Prevents moderating
 * a text twice.
 */
const textIdsInProgress = new Set<string>();
/**
 * Contents of texts that moderation has refused, by message id. Refused texts of a closed chat stay
 * among its messages until the chat opens again. They are then moved to the composer without
 * another moderation request.
 */
const refusedContents = new Map<string, string>();
/**
 * The last batch of texts of each chat. The next batch waits for it, so that texts are uploaded in
 * order.
 */
const lastModerationBatches = new Map<string, Promise<void>>();

/**
 * Sends the chat's new texts to moderation. Approved texts are uploaded, and the role owes a reply
 * to them. Refused texts are moved back to the composer. Never rejects.
 */
export async function moderateTexts(chat: OpenChat): Promise<void> {
  const { messages } = chat.getView();
  const texts = messages.filter(
    (text) => isAwaitingModeration(text) && !textIdsInProgress.has(text.id),
  );
  if (texts.length === 0) return;
  texts.forEach(({ id }) => textIdsInProgress.add(id));

  // All texts are moderated at the same time, but their results are applied in order.
  const moderation = Promise.all(texts.map(moderateText));
  const batch = completeModerationBatch(
    chat,
    texts,
    moderation,
    lastModerationBatches.get(chat.chatId),
  );
  lastModerationBatches.set(chat.chatId, batch);
  await batch;
}

/** Resolves when no text of the chat is being moderated any more. */
export const waitForModeration = async (chatId: string): Promise<void> =>
  lastModerationBatches.get(chatId);

const hasBeenRefused = ({ id, content }: LocalMessage): boolean =>
  refusedContents.get(id) === content;

async function moderateText(text: LocalMessage): Promise<ModeratedText> {
  if (hasBeenRefused(text)) return { text, verdict: 'refused' };
  const isOnline = await isConnected();
  if (!isOnline) return { text, verdict: 'unknown' };
  try {
    const { isApproved } = await checkText(getWrittenText(text), 'CHAT_INPUT');
    if (isApproved) return { text, verdict: 'approved' };
    refusedContents.set(text.id, text.content);
    return { text, verdict: 'refused' };
  } catch (error) {
    // If the server has refused the text, the API client has already shown the reason to the user.
    return { text, verdict: isRejectedByServer(error) ? 'refused' : 'unknown' };
  }
}

/**
 * Waits for the previous batch, and then applies the results of the moderation. Never rejects,
 * since the next batch waits for this function.
 */
async function completeModerationBatch(
  chat: OpenChat,
  texts: LocalMessage[],
  moderation: Promise<ModeratedText[]>,
  previousBatch?: Promise<void>,
): Promise<void> {
  let hasEditedTexts = false;
  try {
    await previousBatch;
    const moderated = await moderation;
    // Refused texts are moved to the composer. First let the user finish the current word there,
    // which the change would interrupt. Meanwhile, the texts stay in `textIdsInProgress`, so that
    // they are not moderated a second time.
    const hasRefusedTexts = moderated.some(({ verdict }) => verdict === 'refused');
    if (hasRefusedTexts) await textComposition.waitForFinishedWord();

    await reloadTextsOfClosedChat(chat, texts);
    const sorted = applyVerdicts(chat, moderated);
    hasEditedTexts = sorted.hasEditedTexts;
    await uploadApprovedTexts(chat, sorted.approved);
  } catch (error) {
    const { chatId } = chat;
    reportError(error, { module: 'textChecks', operation: 'settle', chatId });
  } finally {
    texts.forEach(({ id }) => textIdsInProgress.delete(id));
  }
  if (hasEditedTexts) void moderateTexts(chat);
}

/**
 * If the chat is closed, replaces its list with the stored copies of `texts`, which contain the
 * user's latest edits.
 *
 * Must stay asynchronous, even if the chat is open: the app needs this moment to request the reply
 * to the previous batch of texts. Otherwise the reply to this batch would replace that reply.
 */
async function reloadTextsOfClosedChat(chat: OpenChat, texts: LocalMessage[]): Promise<void> {
  if (!chat.isOnScreen()) chat.setMessages(await readStoredMessages(chat, texts));
}

/**
 * Moves refused texts to the composer, and marks texts whose moderation got no response. The caller
 * must upload the approved texts. After a sign-out, does nothing and returns no texts.
 *
 * This function must stay synchronous. Otherwise the user could edit a text between the check for
 * edits and the move to the composer, and the edit would get lost.
 */
function applyVerdicts(chat: OpenChat, moderated: ModeratedText[]): TextsByVerdict {
  const messages = chat.session.aborted ? [] : chat.getView().messages;
  const sorted = groupByVerdict(moderated, messages);
  markMessagesStalled(chat, sorted.unknown);
  const returned = moveTextsToComposer(chat.latest, sorted.refused);
  if (returned.some(hasBeenRefused)) toast.error(i18n.t('内容包含敏感词，请修改后重试'));
  return sorted;
}

/**
 * Groups the texts by their verdicts. Leaves out texts that the user has deleted or edited during
 * the moderation, since the verdict is about the old text.
 */
function groupByVerdict(moderated: ModeratedText[], messages: LocalMessage[]): TextsByVerdict {
  const sorted: TextsByVerdict = { approved: [], refused: [], unknown: [], hasEditedTexts: false };
  const unmoderated = new Map(
    messages.filter(isAwaitingModeration).map((message) => [message.id, message]),
  );
  for (const { text, verdict } of moderated) {
    const current = unmoderated.get(text.id);
    if (current?.content === text.content) sorted[verdict].push(text);
    else if (current) sorted.hasEditedTexts = true;
  }
  return sorted;
}

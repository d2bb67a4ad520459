import { isAwaitingModeration } from '@/ai';
import { isRejectedByServer } from '@/core/api';
import { reportError } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import { store } from '@/core/state';
import { parseMessageContent, type LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { toast } from '@/platform/toast';
import { typing } from '@/platform/typing';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { oweReply } from '../replies/dueReplies';
import type { OpenChat } from '../OpenChat';
import { removeLocalMessages, storeMessages } from './storeMessages';
import { readStoredMessages, uploadMessage } from './uploads';
import { markMessagesStalled, showSyncStatus } from './uploadStates';

/*
 * Moderation of the user's texts. A text is shown and stored immediately, so that it cannot get
 * lost, but is uploaded only after it has passed moderation. Moderation may have to wait for the
 * network or a restart. A text that fails moderation is moved back to the composer.
 */

/** "unknown": moderation could not be reached, so the text is checked again later. */
type ModerationVerdict = 'approved' | 'refused' | 'unknown';

/**
 * Ids of texts that are being moderated, uploaded or returned to the composer. Prevents moderating
 * a text twice.
 */
const idsInProgress = new Set<string>();
/**
 * Contents of refused texts, by message id. If the chat is closed, its refused texts stay in the
 * list. When the chat opens, they are moved to the composer without another moderation request.
 */
const refusedTexts = new Map<string, string>();
/**
 * The last batch of texts of each chat. The next batch waits for it, so that texts are uploaded in
 * order.
 */
const lastBatches = new Map<string, Promise<void>>();

/**
 * Sends the chat's new texts to moderation. Approved texts are uploaded, and the role owes a reply
 * to them. Refused texts are moved back to the composer. Never rejects.
 */
export async function moderateTexts(chat: OpenChat): Promise<void> {
  const { messages } = chat.getView();
  const texts = messages.filter(
    (text) => isAwaitingModeration(text) && !idsInProgress.has(text.id),
  );
  if (texts.length === 0) return;
  texts.forEach(({ id }) => idsInProgress.add(id));

  // All texts are moderated at the same time, but their results are applied in order.
  const verdicts = Promise.all(texts.map(moderateText));
  const turn = applyVerdicts(chat, texts, verdicts, lastBatches.get(chat.chatId));
  lastBatches.set(chat.chatId, turn);
  await turn;
}

/** Resolves when no text of the chat is being moderated any more. */
export const waitForModeration = async (chatId: string): Promise<void> => lastBatches.get(chatId);

function getText({ content }: LocalMessage): string {
  const action = parseMessageContent(content);
  return (action.type === 'text' && action.content) || content;
}

const isKnownRefused = ({ id, content }: LocalMessage): boolean => refusedTexts.get(id) === content;

async function moderateText(text: LocalMessage): Promise<ModerationVerdict> {
  if (isKnownRefused(text)) return 'refused';
  const isOnline = await isConnected();
  if (!isOnline) return 'unknown';
  try {
    const { isApproved } = await checkText(getText(text), 'CHAT_INPUT');
    if (isApproved) return 'approved';
    refusedTexts.set(text.id, text.content);
    return 'refused';
  } catch (error) {
    // If the server has refused the text, the API client has already shown the reason to the user.
    return isRejectedByServer(error) ? 'refused' : 'unknown';
  }
}

/**
 * Waits for the previous batch, and then applies the moderation results. Never rejects, since the
 * next batch waits for this function.
 */
async function applyVerdicts(
  chat: OpenChat,
  texts: LocalMessage[],
  pendingVerdicts: Promise<ModerationVerdict[]>,
  previousTurn?: Promise<void>,
): Promise<void> {
  await previousTurn;
  const verdicts = await pendingVerdicts;
  let hasEditedTexts = false;
  try {
    // Wait until the keyboard has completed the current word, which a change of the composer's text
    // would interrupt. Meanwhile, the texts stay in `idsInProgress`, so that they are not moderated
    // a second time.
    if (verdicts.includes('refused')) await typing.waitForFinishedWord();
    const waiting = await readPendingTexts(chat, texts);
    // If the user has edited a text during its moderation, ignore the result for the old text. The
    // new text is moderated below.
    const isSame = ({ id, content }: LocalMessage) => waiting.get(id)?.content === content;
    const getTexts = (verdict: ModerationVerdict) =>
      texts.filter((text, i) => verdicts[i] === verdict && isSame(text));
    hasEditedTexts = texts.some((text) => waiting.has(text.id) && !isSame(text));
    markMessagesStalled(chat, getTexts('unknown'));
    // Do not add an `await` between the check for edits and this line, or an edit could get lost.
    returnToComposer(chat.latest, getTexts('refused'));
    await uploadApproved(chat, getTexts('approved'));
  } catch (error) {
    const { chatId } = chat;
    reportError(error, { module: 'textChecks', operation: 'settle', chatId });
  } finally {
    texts.forEach(({ id }) => idsInProgress.delete(id));
  }
  if (hasEditedTexts) void moderateTexts(chat);
}

/**
 * Returns the current copies of the texts that still await moderation, by id. Texts that the user
 * has deleted are missing. After a sign-out, the map is empty.
 */
async function readPendingTexts(
  chat: OpenChat,
  texts: LocalMessage[],
): Promise<Map<string, LocalMessage>> {
  if (!chat.isOnScreen()) chat.setMessages(await readStoredMessages(chat, texts));
  const waiting = !chat.session.aborted ? chat.getView().messages.filter(isAwaitingModeration) : [];
  return new Map(waiting.map((message) => [message.id, message]));
}

/** Uploads approved texts, and records that the role owes a reply to them. */
async function uploadApproved(chat: OpenChat, texts: LocalMessage[]): Promise<void> {
  if (texts.length === 0) return;
  const ids = texts.map(({ id }) => id);
  const showPending = () =>
    [chat, chat.latest].forEach((shown) => showSyncStatus(shown, ids, 'pending'));

  oweReply(chat.chatId, texts);
  showPending();
  const isStored = await markForUpload(chat.latest, texts);
  if (!isStored) return;
  // Show the new state a second time, since a screen that was opened meanwhile may have read the
  // old state from the database.
  showPending();
  void uploadInTurn(chat, texts);
}

/**
 * Changes the stored state of texts from "awaits moderation" to "awaits upload". Resolves to
 * whether the database has all of them.
 */
async function markForUpload(chat: OpenChat, texts: LocalMessage[]): Promise<boolean> {
  const ids = texts.map(({ id }) => id);
  const stored = shouldUseDatabase(chat.chatId)
    ? await MessageRepository.inTransaction(async (messages) => {
        const known = await messages.getByIds(ids);
        const waiting = known.filter(({ syncStatus }) => syncStatus === 'local');
        await messages.batchUpdateSyncStatus(
          waiting.map(({ id }) => ({ messageId: id, status: 'pending' })),
        );
        return known;
      })
    : [];
  const missing = texts.filter((text) => !stored.some(({ id }) => id === text.id));
  if (missing.length === 0) return true;
  return storeMessages(
    chat,
    missing.map((text) => ({ ...text, syncStatus: 'pending' })),
  );
}

async function uploadInTurn(chat: OpenChat, messages: LocalMessage[]): Promise<void> {
  for (const message of messages) {
    await uploadMessage(chat, { ...message, syncStatus: 'pending' });
  }
  await returnRefusedUploads(chat.latest, messages);
}

/**
 * Moves texts back to the composer if they passed moderation, but the server has refused their
 * upload. Another upload would fail, too.
 */
export async function returnRefusedUploads(
  chat: OpenChat,
  messages: LocalMessage[],
): Promise<void> {
  const texts = (await readStoredMessages(chat, messages)).filter(
    ({ role, content, syncStatus, serverMessageId }) =>
      role === 'user' &&
      syncStatus === 'failed' &&
      !serverMessageId &&
      parseMessageContent(content).type === 'text',
  );
  if (texts.length === 0 || !chat.isOnScreen()) return;
  toast.error(i18n.t('发送失败，重试'), { id: 'refused-text' });
  await typing.waitForFinishedWord();
  returnToComposer(chat, texts);
}

/**
 * Moves refused texts from the list to the composer. Does nothing if the chat is closed: the texts
 * stay in the list, and move when the chat opens.
 */
function returnToComposer(chat: OpenChat, refused: LocalMessage[]): void {
  const shown = chat.isOnScreen() ? chat.getView().messages : [];
  const texts = refused.filter((text) =>
    // Leave out texts that the user has edited during their moderation.
    shown.some(({ id, content }) => id === text.id && content === text.content),
  );
  if (texts.length === 0) return;
  if (texts.some(isKnownRefused)) toast.error(i18n.t('内容包含敏感词，请修改后重试'));
  removeLocalMessages(
    chat,
    texts.map(({ id }) => id),
  );
  const words = texts.map(getText);
  texts.forEach(({ id }, i) => chat.returnedTexts.set(id, words[i]!));
  store.set(chat.draft, (written) => [...words, written].filter(Boolean).join('\n'));
  const quoted = texts.findLast((text) => parseMessageContent(text.content).quotedMessage);
  const quote = quoted && parseMessageContent(quoted.content).quotedMessage;
  if (quote) store.set(chat.quote, (chosen) => chosen ?? quote);
}

/**
 * Changes a refused text that is back in the composer. Returns false if the composer does not
 * contain this message's text.
 */
export function editReturnedText(
  { draft, returnedTexts }: OpenChat,
  id: string,
  words: string,
): boolean {
  const old = returnedTexts.get(id);
  if (old === undefined) return false;
  returnedTexts.set(id, words);
  store.set(draft, (written) =>
    written.includes(old)
      ? written.replace(old, () => words)
      : [written, words].filter(Boolean).join('\n'),
  );
  return true;
}

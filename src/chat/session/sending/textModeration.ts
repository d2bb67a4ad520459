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
import { readStored, uploadMessage } from './uploads';
import { markStalled, showStatus } from './uploadStates';

/*
 * A text of the user is shown and stored at once, so that it cannot get lost. It is uploaded only
 * after it has passed moderation, which may have to wait for the network or a restart. A refused
 * text returns to the composer.
 */

/** "unknown" means that moderation could not be reached, so the text has to wait. */
type Verdict = 'approved' | 'refused' | 'unknown';

/** Ids of texts that are being moderated, or handled after that. */
const idsInProgress = new Set<string>();
/**
 * The refused texts, by message id. If the chat is closed, they wait for the user to open it, and
 * are not moderated again.
 */
const refusedTexts = new Map<string, string>();
/** The last batch of texts of each chat. The next batch waits for it, so that the order stays. */
const lastBatches = new Map<string, Promise<void>>();

/**
 * Has the chat's new texts moderated. Approved texts are uploaded, and the role owes a reply.
 * Refused texts return to the composer.
 */
export async function moderateTexts(chat: OpenChat): Promise<void> {
  const { messages } = chat.getView();
  const texts = messages.filter(
    (text) => isAwaitingModeration(text) && !idsInProgress.has(text.id),
  );
  if (texts.length === 0) return;
  texts.forEach(({ id }) => idsInProgress.add(id));

  // All texts are moderated at the same time. Only what follows keeps their order.
  const verdicts = Promise.all(texts.map(getVerdict));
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

async function getVerdict(text: LocalMessage): Promise<Verdict> {
  if (isKnownRefused(text)) return 'refused';
  const isOnline = await isConnected();
  if (!isOnline) return 'unknown';
  try {
    const { isApproved } = await checkText(getText(text), 'CHAT_INPUT');
    if (isApproved) return 'approved';
    refusedTexts.set(text.id, text.content);
    return 'refused';
  } catch (error) {
    // The API client has shown the reason already.
    return isRejectedByServer(error) ? 'refused' : 'unknown';
  }
}

/** Never rejects, since the chat's next texts wait for it. */
async function applyVerdicts(
  chat: OpenChat,
  texts: LocalMessage[],
  pendingVerdicts: Promise<Verdict[]>,
  previousTurn?: Promise<void>,
): Promise<void> {
  await previousTurn;
  const verdicts = await pendingVerdicts;
  let hasEditedTexts = false;
  try {
    // A refused text can return to the composer only when the keyboard has finished the current
    // word. Until then the text stays in `idsInProgress`, so that it is not moderated again.
    if (verdicts.includes('refused')) await typing.waitForFinishedWord();
    const waiting = await readPendingTexts(chat, texts);
    // The user may have edited a text meanwhile. The new text needs moderation, too.
    const isSame = ({ id, content }: LocalMessage) => waiting.get(id)?.content === content;
    const getTexts = (verdict: Verdict) =>
      texts.filter((text, i) => verdicts[i] === verdict && isSame(text));
    hasEditedTexts = texts.some((text) => waiting.has(text.id) && !isSame(text));
    markStalled(chat, getTexts('unknown'));
    // No wait before this line, or an edit by the user could get lost.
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
 * Returns the current copies of those texts that still wait for their verdict. The user may have
 * deleted some of them, or signed out.
 */
async function readPendingTexts(
  chat: OpenChat,
  texts: LocalMessage[],
): Promise<Map<string, LocalMessage>> {
  if (!chat.isOnScreen()) chat.setMessages(await readStored(chat, texts));
  const waiting = !chat.session.aborted ? chat.getView().messages.filter(isAwaitingModeration) : [];
  return new Map(waiting.map((message) => [message.id, message]));
}

/** Uploads approved texts, and records that the role owes a reply. */
async function uploadApproved(chat: OpenChat, texts: LocalMessage[]): Promise<void> {
  if (texts.length === 0) return;
  const ids = texts.map(({ id }) => id);
  const showPending = () =>
    [chat, chat.latest].forEach((shown) => showStatus(shown, ids, 'pending'));

  oweReply(chat.chatId, texts);
  showPending();
  const isStored = await allowUpload(chat.latest, texts);
  if (!isStored) return;
  // A screen that was opened meanwhile may have read the old state from the database.
  showPending();
  void uploadInTurn(chat, texts);
}

/** Allows the upload of stored texts. Resolves to whether the database has all of them. */
async function allowUpload(chat: OpenChat, texts: LocalMessage[]): Promise<boolean> {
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
 * Returns texts to the composer whose upload the server has refused, although they passed
 * moderation. Another upload would fail, too.
 */
export async function returnRefusedUploads(
  chat: OpenChat,
  messages: LocalMessage[],
): Promise<void> {
  const texts = (await readStored(chat, messages)).filter(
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
 * Moves refused texts from the list to the composer. If the chat is closed, there is no composer,
 * so the texts stay until it opens.
 */
function returnToComposer(chat: OpenChat, refused: LocalMessage[]): void {
  const shown = chat.isOnScreen() ? chat.getView().messages : [];
  const texts = refused.filter((text) =>
    // Leave out a text that the user has just edited.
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
 * Edits a text that has returned to the composer. Returns false if the message has not returned.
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

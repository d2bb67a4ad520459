import { isUnchecked } from '@/ai';
import { isRefused } from '@/core/api';
import { reportError } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import { store } from '@/core/state';
import { readContent, type LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { toast } from '@/platform/toast';
import { typing } from '@/platform/typing';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { oweReply } from '../replies/dueReplies';
import type { OpenChat } from '../OpenChat';
import { removeLocalMessages, storeMessages } from './storeMessages';
import { readStored, uploadMessage } from './uploads';
import { showHeldUp, showStatus } from './uploadStates';

/*
 * What the user writes is shown and stored at once, so that no word is lost, but it goes no
 * further until it has passed moderation. It waits for that through a dead network and a restart.
 */

const idsInHand = new Set<string>();
/**
 * What was refused, by the text's id. While its chat is closed it is not checked again before the
 * user sees it.
 */
const refusals = new Map<string, string>();
/** By chat, what its next texts wait for, so that none overtakes the one before it. */
const lastTurns = new Map<string, Promise<void>>();

/**
 * Has the chat's new texts checked. Those that pass go to the server, and the role is noted to be
 * asked about them; the others go back to the text field.
 */
export async function releaseTexts(chat: OpenChat): Promise<void> {
  const { messages } = chat.getView();
  const texts = messages.filter((text) => isUnchecked(text) && !idsInHand.has(text.id));
  if (texts.length === 0) return;
  texts.forEach(({ id }) => idsInHand.add(id));

  const verdicts = Promise.all(texts.map(isAllowed));
  const turn = settle(chat, texts, verdicts, lastTurns.get(chat.chatId));
  lastTurns.set(chat.chatId, turn);
  await turn;
}

/** Resolves when the texts that are being checked have been sent on, or have come back. */
export const whenChecked = async (chatId: string): Promise<void> => lastTurns.get(chatId);

function getWords({ content }: LocalMessage): string {
  const action = readContent(content);
  return (action.type === 'text' && action.content) || content;
}

const isKnownRefused = ({ id, content }: LocalMessage): boolean => refusals.get(id) === content;

/** Nothing when nobody can be asked now. */
async function isAllowed(text: LocalMessage): Promise<boolean | undefined> {
  if (isKnownRefused(text)) return false;
  if (!(await isConnected())) return undefined;
  try {
    const { isApproved } = await checkText(getWords(text), 'CHAT_INPUT');
    if (!isApproved) refusals.set(text.id, text.content);
    return isApproved;
  } catch (error) {
    // The API client has told the user why. Everything but a refusal passes.
    return isRefused(error) ? false : undefined;
  }
}

/** It never rejects, since the chat's next texts wait for it. */
async function settle(
  chat: OpenChat,
  texts: LocalMessage[],
  verdicts: Promise<(boolean | undefined)[]>,
  previousTurn?: Promise<void>,
): Promise<void> {
  await previousTurn;
  const given = await verdicts;
  let isChanged = false;
  try {
    // Until its words can come back, a refused text stays in hand: nobody else sends it or checks it again.
    if (given.includes(false)) await typing.whenWritten();
    const waiting = await readWaiting(chat, texts);
    // The words may be others by now, which have not been checked.
    const isSame = ({ id, content }: LocalMessage) => waiting.get(id)?.content === content;
    const getAll = (verdict?: boolean) =>
      texts.filter((text, i) => given[i] === verdict && isSame(text));
    isChanged = texts.some((text) => waiting.has(text.id) && !isSame(text));
    showHeldUp(chat, getAll(undefined));
    // At once, or it could take away what the user makes of the words meanwhile.
    takeBack(chat.latest, getAll(false));
    await sendOn(chat, getAll(true));
  } catch (error) {
    const { chatId } = chat;
    reportError(error, { module: 'textChecks', operation: 'settle', chatId });
  } finally {
    texts.forEach(({ id }) => idsInHand.delete(id));
  }
  if (isChanged) void releaseTexts(chat);
}

/** Those that still wait. The user may have changed or deleted some, or be somebody else by now. */
async function readWaiting(
  chat: OpenChat,
  texts: LocalMessage[],
): Promise<Map<string, LocalMessage>> {
  if (!chat.isOnScreen()) chat.setMessages(await readStored(chat, texts));
  const waiting = !chat.session.aborted ? chat.getView().messages.filter(isUnchecked) : [];
  return new Map(waiting.map((message) => [message.id, message]));
}

async function sendOn(chat: OpenChat, texts: LocalMessage[]): Promise<void> {
  if (texts.length === 0) return;
  const ids = texts.map(({ id }) => id);
  const showPending = () =>
    [chat, chat.latest].forEach((shown) => showStatus(shown, ids, 'pending'));

  oweReply(chat.chatId, texts);
  showPending();
  if (!(await releaseStored(chat.latest, texts))) return;
  // Whoever has opened the chat meanwhile may have read it as it was before.
  showPending();
  void uploadInTurn(chat, texts);
}

/** The stored texts may travel. Answers whether the database has them. */
async function releaseStored(chat: OpenChat, texts: LocalMessage[]): Promise<boolean> {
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
  await takeBackRefused(chat.latest, messages);
}

/** The server may refuse words that have passed the check. Trying them again would not help. */
export async function takeBackRefused(chat: OpenChat, messages: LocalMessage[]): Promise<void> {
  const texts = (await readStored(chat, messages)).filter(
    ({ role, content, syncStatus, serverMessageId }) =>
      role === 'user' &&
      syncStatus === 'failed' &&
      !serverMessageId &&
      readContent(content).type === 'text',
  );
  if (texts.length === 0 || !chat.isOnScreen()) return;
  toast.error(i18n.t('发送失败，重试'), { id: 'refused-text' });
  await typing.whenWritten();
  takeBack(chat, texts);
}

/** Without the texts on the screen there is no text field for them, and they wait until then. */
function takeBack(chat: OpenChat, refused: LocalMessage[]): void {
  const shown = chat.isOnScreen() ? chat.getView().messages : [];
  const texts = refused.filter((text) =>
    // The user may just have changed it.
    shown.some(({ id, content }) => id === text.id && content === text.content),
  );
  if (texts.length === 0) return;
  if (texts.some(isKnownRefused)) toast.error(i18n.t('内容包含敏感词，请修改后重试'));
  removeLocalMessages(
    chat,
    texts.map(({ id }) => id),
  );
  const words = texts.map(getWords);
  texts.forEach(({ id }, i) => chat.returnedWords.set(id, words[i]!));
  store.set(chat.draft, (written) => [...words, written].filter(Boolean).join('\n'));
  const quoted = texts.findLast((text) => readContent(text.content).quotedMessage);
  const quote = quoted && readContent(quoted.content).quotedMessage;
  if (quote) store.set(chat.quote, (chosen) => chosen ?? quote);
}

/** Changes words that have come back to the text field. False when the message has not. */
export function editReturned(
  { draft, returnedWords }: OpenChat,
  id: string,
  words: string,
): boolean {
  const old = returnedWords.get(id);
  if (old === undefined) return false;
  returnedWords.set(id, words);
  store.set(draft, (written) =>
    written.includes(old)
      ? written.replace(old, () => words)
      : [written, words].filter(Boolean).join('\n'),
  );
  return true;
}

import { reportError } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import { store } from '@/core/state';
import { readContent, type LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { toast } from '@/platform/toast';
import { isRefused } from '@/store/sync';
import { oweReply } from '../replies/dueReplies';
import type { OpenChat } from '../OpenChat';
import { removeLocalMessages, storeMessages } from './storeMessages';
import { readStored, uploadMessage } from './uploads';
import { showStatus } from './uploadStates';

/*
 * What the user writes is shown and stored at once, so that no word is lost, but it goes no
 * further until it has passed moderation. It waits for that through a dead network and a restart.
 */

const MEDIA = ['user_image', 'user_voice'];

/** A text that nobody but the user may read yet. */
export const isUnchecked = ({ role, syncStatus, content }: LocalMessage): boolean =>
  role === 'user' && syncStatus === 'local' && !MEDIA.includes(readContent(content).type);

const idsInHand = new Set<string>();
/** What was refused while its chat was closed is not checked again before the user sees it. */
const refusedIds = new Set<string>();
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

function getWords({ content }: LocalMessage): string {
  const action = readContent(content);
  return (action.type === 'text' && action.content) || content;
}

/** Nothing when nobody can be asked now. */
async function isAllowed(text: LocalMessage): Promise<boolean | undefined> {
  if (refusedIds.has(text.id)) return false;
  if (!(await isConnected())) return undefined;
  try {
    const { isApproved } = await checkText(getWords(text), 'CHAT_INPUT');
    if (!isApproved) refusedIds.add(text.id);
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
  try {
    const waitingIds = await getWaitingIds(chat, texts);
    const getAll = (verdict: boolean) =>
      texts.filter(({ id }, i) => given[i] === verdict && waitingIds.has(id));
    await sendOn(chat, getAll(true));
    takeBack(chat.latest, getAll(false));
  } catch (error) {
    const { chatId } = chat;
    reportError(error, { module: 'textChecks', operation: 'settle', chatId });
  } finally {
    texts.forEach(({ id }) => idsInHand.delete(id));
  }
}

/** The user may have deleted some of the texts meanwhile, or be somebody else. */
async function getWaitingIds(chat: OpenChat, texts: LocalMessage[]): Promise<Set<string>> {
  const messages = chat.isCurrent() ? chat.getView().messages : await readStored(chat, texts);
  const waiting = chat.isSameSession() ? messages.filter(isUnchecked) : [];
  return new Set(waiting.map(({ id }) => id));
}

async function sendOn(chat: OpenChat, texts: LocalMessage[]): Promise<void> {
  if (texts.length === 0) return;
  const messages = texts.map((text) => ({ ...text, syncStatus: 'pending' as const }));
  const ids = texts.map(({ id }) => id);
  const showPending = () =>
    [chat, chat.latest].forEach((shown) => showStatus(shown, ids, 'pending'));

  oweReply(chat.chatId, messages);
  showPending();
  if (!(await storeMessages(chat.latest, messages))) return;
  // Whoever has opened the chat meanwhile may have read it as it was before.
  showPending();
  void uploadInTurn(chat, messages);
}

async function uploadInTurn(chat: OpenChat, messages: LocalMessage[]): Promise<void> {
  for (const message of messages) await uploadMessage(chat, message);
}

/** Without the texts on the screen there is no text field for them, and they wait until then. */
function takeBack(chat: OpenChat, refused: LocalMessage[]): void {
  const shownIds = chat.isCurrent() ? chat.getView().messages.map(({ id }) => id) : [];
  const texts = refused.filter(({ id }) => shownIds.includes(id));
  if (texts.length === 0) return;
  if (texts.some(({ id }) => refusedIds.has(id))) {
    toast.error(i18n.t('内容包含敏感词，请修改后重试'));
  }
  removeLocalMessages(
    chat,
    texts.map(({ id }) => id),
  );
  const words = texts.map(getWords);
  store.set(chat.draft, (written) => [...words, written].filter(Boolean).join('\n'));
}

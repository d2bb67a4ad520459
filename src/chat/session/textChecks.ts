import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import { store } from '@/core/state';
import { readContent, type LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { toast } from '@/platform/toast';
import type { OpenChat } from './OpenChat';
import { removeLocalMessages, storeMessages } from './storeMessages';
import { uploadMessage } from './uploads';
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
/** By chat, what its next texts wait for, so that none overtakes the one before it. */
const lastTurns = new Map<string, Promise<unknown>>();

/**
 * Has the chat's new texts checked. Those that pass go to the server, the others back to the text
 * field. Answers whether there is something new for the role.
 */
export async function releaseTexts(chat: OpenChat): Promise<boolean> {
  const { messages } = chat.getView();
  const texts = messages.filter((text) => isUnchecked(text) && !idsInHand.has(text.id));
  if (texts.length === 0) return false;
  texts.forEach(({ id }) => idsInHand.add(id));

  const verdicts = Promise.all(texts.map((text) => isAllowed(chat, text)));
  const turn = settle(chat, texts, verdicts, lastTurns.get(chat.chatId));
  lastTurns.set(chat.chatId, turn);
  return turn;
}

function getWords({ content }: LocalMessage): string {
  const action = readContent(content);
  return (action.type === 'text' && action.content) || content;
}

/** Nothing when nobody can be asked now. */
async function isAllowed(chat: OpenChat, text: LocalMessage): Promise<boolean | undefined> {
  if (!(await isConnected())) return undefined;
  try {
    const { isApproved } = await checkText(getWords(text), 'CHAT_INPUT');
    if (!isApproved && chat.isSameSession()) {
      toast.error(i18n.t('内容包含敏感词，请修改后重试'));
    }
    return isApproved;
  } catch {
    // The API client has told the user why the check failed.
    return (await isConnected()) ? false : undefined;
  }
}

async function settle(
  chat: OpenChat,
  texts: LocalMessage[],
  verdicts: Promise<(boolean | undefined)[]>,
  previousTurn?: Promise<unknown>,
): Promise<boolean> {
  await previousTurn;
  const given = await verdicts;
  // The user may have deleted some of them meanwhile, or be somebody else.
  const shown = new Set(chat.isSameSession() ? chat.getView().messages.map(({ id }) => id) : []);
  const getAll = (verdict: boolean) =>
    texts.filter(({ id }, i) => given[i] === verdict && shown.has(id));
  takeBack(chat.latest, getAll(false));
  const approved = getAll(true);
  await sendOn(chat, approved);
  texts.forEach(({ id }) => idsInHand.delete(id));
  return approved.length > 0;
}

async function sendOn(chat: OpenChat, texts: LocalMessage[]): Promise<void> {
  if (texts.length === 0) return;
  const messages = texts.map((text) => ({ ...text, syncStatus: 'pending' as const }));
  const ids = texts.map(({ id }) => id);
  const { latest } = chat;
  [chat, latest].forEach((shown) => showStatus(shown, ids, 'pending'));
  if (await storeMessages(latest, messages)) {
    messages.forEach((message) => void uploadMessage(latest, message));
  }
}

/** When the chat was left there is no text field, and the words wait until it is opened again. */
function takeBack(chat: OpenChat, texts: LocalMessage[]): void {
  if (texts.length === 0 || !chat.isCurrent()) return;
  removeLocalMessages(
    chat,
    texts.map(({ id }) => id),
  );
  const words = texts.map(getWords);
  store.set(chat.draft, (written) => [...words, written].filter(Boolean).join('\n'));
}

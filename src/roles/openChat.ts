import { router } from 'expo-router';
import { getGroupById } from '@/core/state';
import { consumeUnread } from './unread/unreadCounts';

export interface OpenChatOptions {
  isGroup?: boolean;
  /** Opens at this message in place of the newest ones. */
  messageId?: string;
  /** Where the user comes from, for screens that lead back differently. */
  from?: string;
  /** Takes the place of the present screen, so that Back does not return to it. */
  replaces?: boolean;
}

type ReadFirstPage = (chatId: string) => Promise<void>;

let readFirstPage: ReadFirstPage | undefined;

/** The chats' code, which loads later, has an opening chat start out with its newest messages. */
export function setFirstPageReader(read: ReadFirstPage): void {
  readFirstPage = read;
}

/** A group's messages are stored under the id of its conversation. */
const readPageOf = (id: string): Promise<void> | undefined =>
  readFirstPage?.(getGroupById(id)?.cid || id);

type TakeSpare = (params: Record<string, string>) => void;

let takeSpare: TakeSpare | undefined;

/** Registers a screen that is kept ready for the next chat, and shows faster than a new one. */
export function offerSpareChat(take: TakeSpare): () => void {
  takeSpare = take;
  return () => {
    takeSpare = undefined;
  };
}

/** Begins to read a chat while the finger or the mouse is still on its way. */
export const prepareChat = (id: string): void => void readPageOf(id);

/** The chat that was asked for and is not open yet. */
let awaited: string | undefined;

/** Opens a chat, in which its messages count as read from now on. */
export async function openChat(
  id: string,
  { isGroup, messageId, from, replaces }: OpenChatOptions = {},
): Promise<void> {
  if (awaited === id) return;
  awaited = id;
  if (!messageId) await readPageOf(id);
  // Another chat was asked for meanwhile.
  if (awaited !== id) return;
  awaited = undefined;
  consumeUnread(id);
  const chat = {
    pathname: isGroup ? '/chat/group' : '/chat',
    params: { id, ...(messageId && { messageId }), ...(from && { from }) },
  } as const;
  if (!replaces) {
    if (takeSpare && !isGroup) takeSpare(chat.params);
    // eslint-disable-next-line house/no-late-steps -- the first page is waited for no longer than an eye takes to notice
    else router.push(chat);
    return;
  }
  // A screen that is kept ready would come as it is, and show nobody's chat.
  router.prefetch(chat);
  // eslint-disable-next-line house/no-late-steps -- as above
  router.replace(chat);
}

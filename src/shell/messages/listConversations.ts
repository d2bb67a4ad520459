import type { Contact } from '@/model';
import { OFFICIAL_ASSISTANT_ID } from '@/model/contact';

export const isPinned = ({ pinned, pinnedAt }: Contact): boolean => !!(pinned || pinnedAt);

/** Pinned chats first; among them and among the others, the newest message leads. */
export const listConversations = (contacts: readonly Contact[]): Contact[] =>
  contacts
    .filter(({ id }) => id !== OFFICIAL_ASSISTANT_ID)
    .sort(
      (a, b) =>
        Number(isPinned(b)) - Number(isPinned(a)) ||
        (b.lastMessageTime ?? 0) - (a.lastMessageTime ?? 0),
    );

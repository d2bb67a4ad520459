import type { Contact, LocalMessage } from '@/model';
import { findQueryMatches } from '../content/findQueryMatches';
import {
  getChatSearchResultContent,
  getGroupChatSearchSender,
} from '../content/getChatSearchResultContent';
import type { ChatParticipant } from '../data/useChatParticipants';
import type { ChatSearchResultItem } from '../rows/ChatSearchResultRow';

export interface SearchResultSenders {
  me: ChatParticipant;
  role: ChatParticipant;
  contact?: Contact;
  isGroup: boolean;
  /** The name that is shown for group members without a known name. */
  unknownMemberName: string;
}

/**
 * Returns a row for each message that the database has found. Skips messages that contain the query
 * only in a field that the rows do not show.
 */
export const buildSearchResultItems = (
  messages: LocalMessage[],
  query: string,
  people: SearchResultSenders,
): ChatSearchResultItem[] =>
  messages
    .map((message) => ({
      message,
      content: getChatSearchResultContent(message, people.me.ids[0] ?? '', people.contact),
      ...getSender(message, people),
    }))
    .filter(({ content }) => findQueryMatches(content.text, query).length > 0);

function getSender(
  message: LocalMessage,
  { me, role, isGroup, unknownMemberName }: SearchResultSenders,
): Pick<ChatSearchResultItem, 'name' | 'avatar'> {
  if (message.role === 'user') return { name: me.name, avatar: me.avatar };
  if (!isGroup) return { name: role.name, avatar: role.avatar };
  const { name = unknownMemberName, avatar } = getGroupChatSearchSender(message);
  return { name, avatar };
}

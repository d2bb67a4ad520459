import type { Contact, LocalMessage } from '@/model';
import { findMatches } from '../content/findMatches';
import {
  getChatSearchResultContent,
  getGroupChatSearchSender,
} from '../content/getChatSearchResultContent';
import type { ChatPerson } from '../data/useChatPeople';
import type { ChatSearchResultItem } from '../rows/ChatSearchResultRow';

export interface SearchResultSenders {
  me: ChatPerson;
  role: ChatPerson;
  contact?: Contact;
  isGroup: boolean;
  /** The name that is shown for group members without a known name. */
  unknownMemberName: string;
}

/**
 * Returns a row for each message that the database has found. Skips messages that contain the query
 * only in a field that the rows do not show.
 */
export const buildResultItems = (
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
    .filter(({ content }) => findMatches(content.text, query).length > 0);

function getSender(
  message: LocalMessage,
  { me, role, isGroup, unknownMemberName }: SearchResultSenders,
): Pick<ChatSearchResultItem, 'name' | 'avatar'> {
  if (message.role === 'user') return { name: me.name, avatar: me.avatar };
  if (!isGroup) return { name: role.name, avatar: role.avatar };
  const { name = unknownMemberName, avatar } = getGroupChatSearchSender(message);
  return { name, avatar };
}

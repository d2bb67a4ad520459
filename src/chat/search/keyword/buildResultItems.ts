import type { Contact, LocalMessage } from '@/model';
import { findMatches } from '../content/findMatches';
import {
  getChatSearchResultContent,
  getGroupChatSearchSender,
} from '../content/getChatSearchResultContent';
import type { ChatPerson } from '../data/useChatPeople';
import type { ChatSearchResultItem } from '../rows/ChatSearchResultRow';

export interface ResultPeople {
  me: ChatPerson;
  role: ChatPerson;
  contact?: Contact;
  isGroup: boolean;
  /** The name to show for group members whose name is unknown. */
  unknownMemberName: string;
}

/**
 * Returns the rows for the messages that the database has found. Leaves out messages in which only
 * an invisible field contains the search text.
 */
export const buildResultItems = (
  messages: LocalMessage[],
  query: string,
  people: ResultPeople,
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
  { me, role, isGroup, unknownMemberName }: ResultPeople,
): Pick<ChatSearchResultItem, 'name' | 'avatar'> {
  if (message.role === 'user') return { name: me.name, avatar: me.avatar };
  if (!isGroup) return { name: role.name, avatar: role.avatar };
  const { name = unknownMemberName, avatar } = getGroupChatSearchSender(message);
  return { name, avatar };
}

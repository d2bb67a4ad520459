import type { Contact, LocalMessage } from '@/model';
import {
  getChatSearchResultContent,
  getGroupChatSearchSender,
} from '../content/getChatSearchResultContent';
import type { ChatParticipant } from '../data/useChatParticipants';
import type { ChatSearchResultItem } from '../rows/ChatSearchResultRow';

interface SearchResultSenders {
  me: ChatParticipant;
  role: ChatParticipant;
  contact?: Contact;
  isGroup: boolean;
  /** The name that is shown for group members without a known name. */
  unknownMemberName: string;
}

function getSender(
  message: LocalMessage,
  { me, role, isGroup, unknownMemberName }: SearchResultSenders,
): Pick<ChatSearchResultItem, 'name' | 'avatar'> {
  if (message.role === 'user') return { name: me.name, avatar: me.avatar };
  if (!isGroup) return { name: role.name, avatar: role.avatar };
  const { name = unknownMemberName, avatar } = getGroupChatSearchSender(message);
  return { name, avatar };
}

/** Converts a found message to the data that its row in the search results shows. */
export const createSearchResultItem = (
  message: LocalMessage,
  people: SearchResultSenders,
): ChatSearchResultItem => ({
  message,
  content: getChatSearchResultContent(message, people.me.ids[0] ?? '', people.contact),
  ...getSender(message, people),
});

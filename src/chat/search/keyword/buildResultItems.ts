import type { Contact, LocalMessage } from '@/model';
import { findMatches } from '../content/findMatches';
import {
  getChatSearchResultContent,
  getGroupChatSearchSender,
} from '../content/getChatSearchResultContent';
import type { Person } from '../data/usePeople';
import type { ChatSearchResultItem } from '../rows/ChatSearchResultRow';

export interface ResultPeople {
  me: Person;
  role: Person;
  contact?: Contact;
  isGroup: boolean;
  /** What a member of a group is called whose name was not kept. */
  strangerName: string;
}

/** The rows for what the store has found. It also searches words that a row does not show. */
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
  { me, role, isGroup, strangerName }: ResultPeople,
): Pick<ChatSearchResultItem, 'name' | 'avatar'> {
  if (message.role === 'user') return { name: me.name, avatar: me.avatar };
  if (!isGroup) return { name: role.name, avatar: role.avatar };
  const { name = strangerName, avatar } = getGroupChatSearchSender(message);
  return { name, avatar };
}

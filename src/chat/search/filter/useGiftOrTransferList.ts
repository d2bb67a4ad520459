import type { LocalMessage } from '@/model';
import { useChatParticipants } from '../data/useChatParticipants';
import type { ChatSearchContext } from '../data/useChatSearchContext';
import { useChatSearchResultNavigation } from '../data/useChatSearchResultNavigation';
import { useChatSearchTracking } from '../data/useChatSearchTracking';
import { useChatFilterMessages, type GiftOrTransferKind } from './useChatFilterMessages';

const ANALYTICS_PAGE_NAMES = {
  transfer: 'CHAT_SEARCH_TRANSFER',
  gift: 'CHAT_SEARCH_GIFT',
} as const;

/**
 * Loads the transfers or gifts of a chat, for a list in the search. Also returns what the rows of
 * the list need: the user, the role, and a function that creates the row props for a message.
 */
export function useGiftOrTransferList(type: GiftOrTransferKind, context: ChatSearchContext) {
  const { trackResultClick } = useChatSearchTracking(ANALYTICS_PAGE_NAMES[type], context);
  const { openMessage, selectedMessageId } = useChatSearchResultNavigation(context);
  const { me, role } = useChatParticipants(context);
  const pages = useChatFilterMessages(context.chatId, type);

  const getRowProps = (message: LocalMessage) => ({
    selected: message.id === selectedMessageId,
    onPress() {
      trackResultClick(message);
      openMessage(message.id);
    },
  });
  return { pages, me, role, getRowProps };
}

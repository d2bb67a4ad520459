import { useState } from 'react';
import { reportError } from '@/core/diagnostics';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { LocalMessage } from '@/model';
import { MessageRepository } from '@/store/messages';
import { findQueryMatches } from '../content/findQueryMatches';
import { getChatSearchActionType } from '../content/getChatSearchActionType';
import type { ChatSearchContext } from '../data/useChatSearchContext';
import {
  getChatSearchTrackErrorMessage,
  type ChatSearchTracking,
} from '../data/useChatSearchTracking';
import { useSearchResultLoader } from '../data/useSearchResultLoader';
import { useChatParticipants } from '../data/useChatParticipants';
import { createSearchResultItem } from './createSearchResultItem';

const PAGE_SIZE = 30;

/**
 * Searches a chat's messages on this device for a keyword. The results stay visible until they
 * are cleared or the next search starts.
 */
export function useKeywordSearch(
  context: ChatSearchContext,
  { trackSubmit, trackResultShow }: Pick<ChatSearchTracking, 'trackSubmit' | 'trackResultShow'>,
) {
  const { chatId, groupId } = context;
  const { t } = useTranslation();
  const [query, setQuery] = useState('');
  const { loader, results } = useSearchResultLoader();
  const people = useChatParticipants(context);
  const createItem = (message: LocalMessage) =>
    createSearchResultItem(message, {
      ...people,
      isGroup: groupId !== undefined,
      unknownMemberName: t('角色'),
    });

  const search = (input: string) => {
    const text = input.trim();
    if (!text) return;
    trackSubmit();
    setQuery(text);
    // If the user searches for the word "sticker" in their language, find all stickers.
    const actionType = getChatSearchActionType(text, t('[表情]'));
    const isTextVisible = (message: LocalMessage) =>
      findQueryMatches(createItem(message).content.text, text).length > 0;
    void loader.start({
      async load(cursor) {
        const options = { limit: PAGE_SIZE, actionType, cursor };
        const page = await MessageRepository.searchMessages(chatId, text, options);
        // Remove messages that contain the text only in a field that the rows do not show.
        return { ...page, messages: page.messages.filter(isTextVisible) };
      },
      onFirstPage: ({ messages, hasMore }) =>
        trackResultShow({
          type: hasMore || messages.length > 0 ? 'success' : 'empty',
          content: hasMore ? `${PAGE_SIZE}+` : String(messages.length),
        }),
      onFailure(error, isFirstPage) {
        const operation = isFirstPage ? 'searchLocalMessages' : 'loadMoreLocalSearchMessages';
        reportError(error, { module: 'ChatSearchPage', operation, chatId });
        if (!isFirstPage) return;
        trackResultShow({ type: 'failed', content: getChatSearchTrackErrorMessage(error) });
      },
    });
  };

  const clear = () => {
    loader.stop();
    setQuery('');
  };

  return {
    /** The query to which the results belong. Empty before the first search. */
    query,
    pages: { ...results, loadMore: loader.loadMore },
    createItem,
    contact: people.contact,
    search,
    clear,
  };
}

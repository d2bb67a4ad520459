import { useState } from 'react';
import { reportError } from '@/core/diagnostics';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { LocalMessage } from '@/model';
import { MessageRepository } from '@/store/messages';
import { getChatSearchActionType } from '../content/getChatSearchActionType';
import type { MessagePageLoader } from '../data/SearchResultLoader';
import type { ChatSearchContext } from '../data/useChatSearchContext';
import {
  getChatSearchTrackErrorMessage,
  type ChatSearchTracking,
  type SearchOutcomeForAnalytics,
} from '../data/useChatSearchTracking';
import { useSearchResultLoader } from '../data/useSearchResultLoader';
import { useChatParticipants } from '../data/useChatParticipants';
import { buildSearchResultItems, type SearchResultSenders } from './buildSearchResultItems';

const PAGE_SIZE = 30;

type KeywordSearchTracking = Pick<ChatSearchTracking, 'trackSubmit' | 'trackResultShow'>;

interface KeywordSearch {
  chatId: string;
  searchText: string;
  /** If set, the search finds all messages of this type, such as all stickers. */
  actionType?: string;
  /** The people in the chat. Each search result shows the name of its sender. */
  people: SearchResultSenders;
}

/** Returns the functions that load the search results from the database, page by page. */
function createKeywordSearchLoader(
  { chatId, searchText, actionType, people }: KeywordSearch,
  { trackResultShow }: KeywordSearchTracking,
): MessagePageLoader {
  // The database finds messages whose stored content contains the text, even in a hidden field.
  // Only those that show the text get a row.
  const countRows = (messages: LocalMessage[]) =>
    buildSearchResultItems(messages, searchText, people).length;
  return {
    load: (cursor) =>
      MessageRepository.searchMessages(chatId, searchText, {
        limit: PAGE_SIZE,
        actionType,
        cursor,
      }),
    countRows,
    onFirstPage: ({ messages, hasMore }) =>
      trackResultShow(describeResultCountForAnalytics(countRows(messages), hasMore)),
    onFailure(error, isFirstPage) {
      if (isFirstPage) trackResultShow(describeFailureForAnalytics(error));
      const operation = isFirstPage ? 'searchLocalMessages' : 'loadMoreLocalSearchMessages';
      reportError(error, { module: 'ChatSearchPage', operation, chatId });
    },
  };
}

const describeResultCountForAnalytics = (
  rowCount: number,
  hasMore: boolean,
): SearchOutcomeForAnalytics => ({
  type: hasMore || rowCount > 0 ? 'success' : 'empty',
  content: hasMore ? `${PAGE_SIZE}+` : String(rowCount),
});

const describeFailureForAnalytics = (error: unknown): SearchOutcomeForAnalytics => ({
  type: 'failed',
  content: getChatSearchTrackErrorMessage(error),
});

/**
 * Searches a chat's messages on this device for a keyword. The results stay visible until they
 * are cleared or the next search starts.
 */
export function useKeywordSearch(context: ChatSearchContext, tracking: KeywordSearchTracking) {
  const { chatId, groupId } = context;
  const { t } = useTranslation();
  const [query, setQuery] = useState('');
  const { loader, state } = useSearchResultLoader();
  const { me, role, contact } = useChatParticipants(context);
  const people: SearchResultSenders = {
    me,
    role,
    contact,
    isGroup: !!groupId,
    unknownMemberName: t('角色'),
  };

  const search = (input: string) => {
    const searchText = input.trim();
    if (!searchText) return;
    tracking.trackSubmit();
    setQuery(searchText);
    const actionType = getChatSearchActionType(searchText, t('[表情]'));
    const source = createKeywordSearchLoader({ chatId, searchText, actionType, people }, tracking);
    void loader.start(source);
  };

  const clear = () => {
    loader.clear();
    setQuery('');
  };

  return {
    /** The query to which the results belong. Empty before the first search. */
    query,
    rows: buildSearchResultItems(state.messages, query, people),
    contact,
    pages: { ...state, loadMore: loader.loadMore },
    search,
    clear,
  };
}

import { Keyboard, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { Navbar } from '@/ui/kit';
import { useChatSearchContext } from '../data/useChatSearchContext';
import { useChatSearchResultNavigation } from '../data/useChatSearchResultNavigation';
import { useChatSearchTracking } from '../data/useChatSearchTracking';
import { ChatSearchResultRow } from '../rows/ChatSearchResultRow';
import { SearchResultList } from '../rows/SearchResultList';
import { QuickFilters } from './QuickFilters';
import { SearchField } from './SearchField';
import { useKeywordSearch } from './useKeywordSearch';

/**
 * The screen where the user searches a chat by text, or opens a category such as transfers or
 * gifts.
 */
export function ChatSearchPage() {
  const { t } = useTranslation();
  const context = useChatSearchContext();
  const tracking = useChatSearchTracking('CHAT_SEARCH', context);
  const { openMessage, selectedMessageId, setSelectedMessageId } =
    useChatSearchResultNavigation(context);
  const { query, pages, createItem, contact, search, clear } = useKeywordSearch(context, tracking);

  const submit = (text: string) => {
    Keyboard.dismiss();
    setSelectedMessageId(undefined);
    search(text);
  };
  const clearAll = () => {
    setSelectedMessageId(undefined);
    clear();
  };

  return (
    <View className="flex-1 bg-surface">
      <Navbar title={t('查找聊天内容')} />
      <SearchField onSubmit={submit} onClear={clearAll} />
      {query ? (
        <View className="flex-1 pt-3">
          <SearchResultList
            rows={pages.messages}
            getKey={({ id }) => id}
            pages={pages}
            emptyText={t('找不到相关结果')}
            renderRow={(message, index) => (
              <ChatSearchResultRow
                item={createItem(message)}
                query={query}
                contact={contact}
                selected={message.id === selectedMessageId}
                showTopDivider={index === 0}
                onPress={() => {
                  tracking.trackResultClick(message);
                  openMessage(message.id);
                }}
              />
            )}
          />
        </View>
      ) : (
        <QuickFilters context={context} trackFilterClick={tracking.trackFilterClick} />
      )}
    </View>
  );
}

import { useTranslation } from '@/core/i18n/useTranslation';
import { getChatGiftRecords } from '../content/giftRecords';
import type { ChatSearchContext } from '../data/useChatSearchContext';
import { SearchResultList } from '../rows/SearchResultList';
import { GiftResultRow } from './GiftResultRow';
import { useGiftOrTransferList } from './useGiftOrTransferList';

export function GiftSearchResults({ context }: { context: ChatSearchContext }) {
  const { t } = useTranslation();
  const { pages, me, role, getRowProps } = useGiftOrTransferList('gift', context);
  return (
    <SearchResultList
      rows={getChatGiftRecords(pages.messages)}
      getKey={({ message }) => message.id}
      pages={pages}
      emptyText={t('暂无礼物记录')}
      renderRow={(record) => {
        const isOfUser = record.message.role === 'user';
        return (
          <GiftResultRow
            {...getRowProps(record.message)}
            record={record}
            sender={isOfUser ? me : role}
            receiver={isOfUser ? role : me}
          />
        );
      }}
    />
  );
}

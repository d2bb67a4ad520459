import { useTranslation } from '@/core/i18n/useTranslation';
import { getChatTransferRecords } from '../content/transferRecords';
import type { ChatSearchContext } from '../data/useChatSearchContext';
import { SearchResultList } from '../rows/SearchResultList';
import { getTransferPayer } from './getTransferPayer';
import { TransferResultRow } from './TransferResultRow';
import { useGiftOrTransferList } from './useGiftOrTransferList';

export function TransferSearchResults({ context }: { context: ChatSearchContext }) {
  const { t } = useTranslation();
  const { pages, me, role, getRowProps } = useGiftOrTransferList('transfer', context);
  return (
    <SearchResultList
      rows={getChatTransferRecords(pages.messages)}
      getKey={({ action }) => action.id}
      pages={pages}
      emptyText={t('暂无转账记录')}
      renderRow={(record) => (
        <TransferResultRow
          {...getRowProps(record.message)}
          record={record}
          payer={getTransferPayer(record, me, role)}
        />
      )}
    />
  );
}

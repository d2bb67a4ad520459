import { View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useRouteParams } from '@/core/routes';
import type { LocalMessage } from '@/model';
import { Navbar } from '@/ui/kit';
import { getChatGiftRecords } from '../content/giftRecords';
import { getChatTransferRecords } from '../content/transferRecords';
import { useChatFilterMessages } from '../data/useChatFilterMessages';
import { useChatSearchContext, type ChatSearchContext } from '../data/useChatSearchContext';
import { useChatSearchResultNavigation } from '../data/useChatSearchResultNavigation';
import { useChatSearchTracking, type ChatSearchPageName } from '../data/useChatSearchTracking';
import { usePeople } from '../data/usePeople';
import { ResultList } from '../rows/ResultList';
import { getPayer } from './getPayer';
import { GiftResultRow } from './GiftResultRow';
import { TransferResultRow } from './TransferResultRow';

/** All transfers or all gifts of a chat. */
export function ChatSearchFilterPage() {
  const { t } = useTranslation();
  const { type } = useRouteParams<{ type: string }>();
  const context = useChatSearchContext();
  const isGift = type === 'gift';
  return (
    <View className="flex-1 bg-surface">
      <Navbar title={t(isGift ? '按礼物查找' : '按转账查找')} />
      {isGift ? <Gifts context={context} /> : <Transfers context={context} />}
    </View>
  );
}

/** What the rows of both lists need to open the chat. */
function useResults(page: ChatSearchPageName, context: ChatSearchContext) {
  const { trackResultClick } = useChatSearchTracking(page, context);
  const { openMessage, selectedMessageId } = useChatSearchResultNavigation(context);
  return (message: LocalMessage) => ({
    selected: message.id === selectedMessageId,
    onPress: () => {
      trackResultClick(message);
      openMessage(message.id);
    },
  });
}

function Transfers({ context }: { context: ChatSearchContext }) {
  const { t } = useTranslation();
  const getRowProps = useResults('CHAT_SEARCH_TRANSFER', context);
  const { me, role } = usePeople(context);
  const pages = useChatFilterMessages(context.chatId, 'transfer');
  return (
    <ResultList
      rows={getChatTransferRecords(pages.messages)}
      getKey={({ action }) => action.id}
      pages={pages}
      emptyText={t('暂无转账记录')}
      renderRow={(record) => (
        <TransferResultRow
          {...getRowProps(record.message)}
          record={record}
          payer={getPayer(record, me, role)}
        />
      )}
    />
  );
}

function Gifts({ context }: { context: ChatSearchContext }) {
  const { t } = useTranslation();
  const getRowProps = useResults('CHAT_SEARCH_GIFT', context);
  const { me, role } = usePeople(context);
  const pages = useChatFilterMessages(context.chatId, 'gift');
  return (
    <ResultList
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

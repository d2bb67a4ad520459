import { useMemo } from 'react';
import { View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useRouteParams } from '@/core/routes';
import type { LocalMessage } from '@/model';
import { MessageRepository } from '@/store/messages';
import { Navbar } from '@/ui/kit';
import { getChatGiftRecords } from '../content/giftRecords';
import { getChatTransferRecords } from '../content/transferRecords';
import type { MessageSource } from '../data/MessagePages';
import { reportSearchFailure } from '../data/reportSearchFailure';
import { useChatSearchContext, type ChatSearchContext } from '../data/useChatSearchContext';
import { useChatSearchResultNavigation } from '../data/useChatSearchResultNavigation';
import { useChatSearchTracking, type ChatSearchPageName } from '../data/useChatSearchTracking';
import { useFocusedMessagePages } from '../data/useFocusedMessagePages';
import { useChatPeople } from '../data/useChatPeople';
import { ResultList } from '../rows/ResultList';
import { getPayer } from './getPayer';
import { GiftResultRow } from './GiftResultRow';
import { TransferResultRow } from './TransferResultRow';

/** A screen with all transfers or all gifts in a chat. */
export function ChatSearchFilterPage() {
  const { t } = useTranslation();
  const { type } = useRouteParams<{ type: string }>();
  const context = useChatSearchContext();
  const isGift = type === 'gift';
  return (
    <View className="flex-1 bg-surface">
      <Navbar title={t(isGift ? '按礼物查找' : '按转账查找')} />
      {isGift ? <GiftList context={context} /> : <TransferList context={context} />}
    </View>
  );
}

/**
 * Returns a function that creates the shared props of the rows. A press on a row opens the chat at
 * its message.
 */
function useResultProps(page: ChatSearchPageName, context: ChatSearchContext) {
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

type PaymentFilter = 'transfer' | 'gift';

const createGiftSource = (chatId: string): Pick<MessageSource, 'load' | 'countRows'> => ({
  load: (cursor) => MessageRepository.getGiftMessages(chatId, { cursor }),
  countRows: (messages) => getChatGiftRecords(messages).length,
});

/**
 * Loads all messages about transfers in a single page, because several messages determine the
 * status of one transfer.
 */
const createTransferSource = (chatId: string): Pick<MessageSource, 'load' | 'countRows'> => ({
  load: async () => ({
    messages: await MessageRepository.getVisibleTransferMessages(chatId),
    hasMore: false,
  }),
  countRows: (messages) => messages.length,
});

const useChatFilterMessages = (chatId: string, type: PaymentFilter) =>
  useFocusedMessagePages(
    useMemo(
      () => ({
        ...(type === 'gift' ? createGiftSource(chatId) : createTransferSource(chatId)),
        onFailure: (error, isFirstPage) =>
          reportSearchFailure(
            error,
            isFirstPage ? 'loadFilterMessages' : 'loadMoreFilterMessages',
            chatId,
          ),
      }),
      [chatId, type],
    ),
  );

function TransferList({ context }: { context: ChatSearchContext }) {
  const { t } = useTranslation();
  const getRowProps = useResultProps('CHAT_SEARCH_TRANSFER', context);
  const { me, role } = useChatPeople(context);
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

function GiftList({ context }: { context: ChatSearchContext }) {
  const { t } = useTranslation();
  const getRowProps = useResultProps('CHAT_SEARCH_GIFT', context);
  const { me, role } = useChatPeople(context);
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

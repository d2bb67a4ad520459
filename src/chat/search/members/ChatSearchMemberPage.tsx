import { useMemo } from 'react';
import { View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useProfile } from '@/core/profile';
import { useRouteParams } from '@/core/routes';
import { MessageRepository } from '@/store/messages';
import { Navbar } from '@/ui/kit';
import { GROUP_SELF_MEMBER_ID } from '../../group/records/groupConstants';
import { getChatSearchResultContent } from '../content/getChatSearchResultContent';
import { reportSearchFailure } from '../data/reportSearchFailure';
import { useChatSearchContext } from '../data/useChatSearchContext';
import { useChatSearchResultNavigation } from '../data/useChatSearchResultNavigation';
import { useChatSearchTracking } from '../data/useChatSearchTracking';
import { useFocusedMessagePages } from '../data/useFocusedMessagePages';
import { ChatSearchResultRow } from '../rows/ChatSearchResultRow';
import { SearchResultList } from '../rows/SearchResultList';
import { useGroupMembers } from './useGroupMembers';

interface ChatMember {
  isCurrentUser: boolean;
  memberId: string;
  /**
   * Id of the user's 1:1 conversation with this role. Some messages in groups have this id as their
   * sender, so the search needs both ids.
   */
  memberCid?: string;
}

const useChatMemberMessages = (
  chatId: string,
  { isCurrentUser, memberId, memberCid = '' }: ChatMember,
) =>
  useFocusedMessagePages(
    useMemo(
      () => ({
        load: (cursor) =>
          MessageRepository.getMemberMessages(chatId, {
            isCurrentUser,
            senderIds: [memberId, memberCid],
            cursor,
          }),
        onFailure: (error, isFirstPage) =>
          reportSearchFailure(
            error,
            isFirstPage ? 'loadMemberMessages' : 'loadMoreMemberMessages',
            chatId,
          ),
      }),
      [chatId, isCurrentUser, memberId, memberCid],
    ),
  );

/** A screen with all messages from one group member. */
export function ChatSearchMemberPage() {
  const { t } = useTranslation();
  const { memberId = '' } = useRouteParams<{ memberId: string }>();
  const context = useChatSearchContext();
  const { trackResultClick } = useChatSearchTracking('CHAT_SEARCH_MEMBER', context);
  const { openMessage, selectedMessageId } = useChatSearchResultNavigation(context);
  const { id: userId } = useProfile().profile;
  // Undefined if the role has left the group. Messages from former members can still be found.
  const member = useGroupMembers(context).find(({ roleId }) => roleId === memberId);
  const pages = useChatMemberMessages(context.chatId, {
    isCurrentUser: memberId === GROUP_SELF_MEMBER_ID,
    memberId,
    memberCid: member?.cid,
  });

  return (
    <View className="flex-1 bg-surface">
      <Navbar title={t('依群组成员查找')} />
      <SearchResultList
        rows={pages.messages}
        getKey={({ id }) => id}
        pages={pages}
        emptyText={t('找不到相关结果')}
        renderRow={(message, index) => (
          <ChatSearchResultRow
            item={{
              message,
              content: getChatSearchResultContent(message, userId),
              name: member?.name || t('角色'),
              avatar: member?.avatar,
            }}
            query=""
            selected={message.id === selectedMessageId}
            showTopDivider={index === 0}
            onPress={() => {
              trackResultClick(message);
              openMessage(message.id);
            }}
          />
        )}
      />
    </View>
  );
}

import { useMemo, useState } from 'react';
import { Keyboard, View } from 'react-native';
import { buildGroupTrackInfo } from '@/core/analytics';
import { useRouteParams } from '@/core/routes';
import { atomStore, tempGroupMentionMembersAtom } from '@/core/state';
import type { ChatGroup } from '@/model';
import { useSendPhotoPickedBeforeRestart } from '../../composer/actions/recoveredPhoto';
import { MessageEditor } from '../../message/edit/MessageEditor';
import { ChatBackground } from '../../message/frames/ChatBackground';
import { useMenuOverlay } from '../../message/menu/useMenuOverlay';
import { CrisisInterventionModal } from '../../screen/modals/CrisisInterventionModal';
import { ErrorModal } from '../../screen/modals/ErrorModal';
import { AvoidingViewChat } from '../../screen/layout/AvoidingViewChat';
import { useChatLayout } from '../../screen/layout/useChatLayout';
import { useQuotedMessage } from '../../screen/layout/useQuotedMessage';
import { MessageList } from '../../screen/list/MessageList';
import { ScreenReaderReplyAnnouncer } from '../../screen/list/ScreenReaderReplyAnnouncer';
import { useUnreadDivider } from '../../screen/unread/useUnreadDivider';
import { useChatStyle } from '../../style/useChatStyle';
import { GroupAvatarCreator } from '../avatar/GroupAvatarCreator';
import { getMentionableNames } from '../members/toggleFriend';
import { useGroupChat } from '../session/useGroupChat';
import { GroupComposer } from './GroupComposer';
import { GroupHeader } from './GroupHeader';
import { GroupMentionSheet } from './GroupMentionSheet';
import { GroupScreen } from './GroupScreen';
import { useInsertPendingMention } from './pendingMention';
import { useTrackGroupPageView } from './useTrackGroupPageView';
import { useGroupMessageRowPropsGetter } from './useGroupMessageRowPropsGetter';

type GroupChatParams = {
  id: string;
  /** The message to scroll to when the chat opens. */
  messageId?: string;
};

export function GroupChatPage() {
  const { id = '', messageId } = useRouteParams<GroupChatParams>();
  return (
    <View className="flex-1 bg-surface">
      <GroupScreen key={id} id={id}>
        {(group) => <GroupChat group={group} messageId={messageId} />}
      </GroupScreen>
    </View>
  );
}

function GroupChat({ group, messageId }: { group: ChatGroup; messageId?: string }) {
  const chat = useGroupChat({ groupId: group.id, initialMessageId: messageId });
  const unreadDividerId = useUnreadDivider(group.id, chat.messages);
  // Updates the stored style, which the message rows read.
  useChatStyle(group.cid);

  const layout = useChatLayout();
  const { onQuote, ...quoting } = useQuotedMessage({
    chatId: chat.chatId,
    quote: chat.quote,
    messages: chat.messages,
    isLoading: chat.isInitialLoading,
    layout,
  });
  const { overlay, ...menu } = useMenuOverlay();
  // A nudge (`handleSendTap`) needs a group member, so the list cannot use one function for all
  // rows. `getGroupRowProps` creates a function for the member of each row.
  const { handleSendTap, ...chatForList } = chat;
  const getGroupRowProps = useGroupMessageRowPropsGetter(group, { handleSendTap, ...menu });

  const [isMentionSheetOpen, setIsMentionSheetOpen] = useState(false);
  const openMentionSheet = () => {
    Keyboard.dismiss();
    atomStore.set(tempGroupMentionMembersAtom, []);
    setIsMentionSheetOpen(true);
  };
  useInsertPendingMention(layout.composer);
  const mentions = useMemo(() => getMentionableNames(group.members), [group.members]);

  useTrackGroupPageView(group.id, '/chat/group');
  useSendPhotoPickedBeforeRestart(chat.chatId, chat);

  return (
    <ChatBackground background={group.background} testID="group-chat-screen">
      <GroupHeader group={group} isGlass={layout.isGlass} isTyping={chat.isTyping} />
      <AvoidingViewChat>
        <MessageList
          chat={chatForList}
          contact={{ id: group.id, name: group.name, avatar: group.avatar }}
          getGroupRowProps={getGroupRowProps}
          layout={layout}
          unreadDividerId={unreadDividerId}
          targetId={messageId}
          onQuote={onQuote}
        />
        <ScreenReaderReplyAnnouncer message={chat.messages.at(-1)} />
        <GroupComposer
          chat={chat}
          groupInfo={buildGroupTrackInfo(group)}
          layout={layout}
          quoting={quoting}
          mentions={mentions}
          onMentionTrigger={openMentionSheet}
        />
      </AvoidingViewChat>
      <GroupAvatarCreator group={group} />
      <MessageEditor editMessage={chat.editMessage} />
      <GroupMentionSheet
        visible={isMentionSheetOpen}
        group={group}
        onClose={() => setIsMentionSheetOpen(false)}
      />
      {overlay}
      <CrisisInterventionModal visible={chat.crisisModalVisible} onClose={chat.closeCrisisModal} />
      <ErrorModal
        msg={chat.errorMsg}
        handleGenerate={chat.handleGenerate}
        onClose={chat.clearErrorMsg}
      />
    </ChatBackground>
  );
}

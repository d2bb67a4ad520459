import { useState } from 'react';
import { Keyboard, View } from 'react-native';
import { useRouteParams } from '@/core/routes';
import type { ChatGroup } from '@/model';
import { useSendPhotoPickedBeforeRestart } from '../../composer/actions/recoveredPhoto';
import { MessageEditor } from '../../message/edit/MessageEditor';
import { ChatBackground } from '../../message/frames/ChatBackground';
import { useMessageMenuOverlay } from '../../message/menu/useMessageMenuOverlay';
import { CrisisInterventionModal } from '../../screen/modals/CrisisInterventionModal';
import { ErrorModal } from '../../screen/modals/ErrorModal';
import { AvoidingViewChat } from '../../screen/layout/AvoidingViewChat';
import { useChatLayout } from '../../screen/layout/useChatLayout';
import { useQuotedMessage } from '../../screen/layout/useQuotedMessage';
import { useSyncChatStyle } from '../../style/useChatStyle';
import { GroupAvatarCreator } from '../avatar/GroupAvatarCreator';
import { useGroupChat } from '../session/useGroupChat';
import { GroupComposer } from './GroupComposer';
import { GroupHeader } from './GroupHeader';
import { GroupMentionSheet } from './GroupMentionSheet';
import { GroupMessageList } from './GroupMessageList';
import { GroupScreen } from './GroupScreen';
import { useTrackGroupPageView } from './useTrackGroupPageView';

type GroupChatParams = {
  id: string;
  /** The message to scroll to when the chat opens. */
  messageId?: string;
};

export function GroupChatPage() {
  const { id = '', messageId } = useRouteParams<GroupChatParams>();
  return (
    <View className="flex-1 bg-surface">
      <GroupScreen id={id}>
        {(group) => <GroupChat group={group} messageId={messageId} />}
      </GroupScreen>
    </View>
  );
}

function GroupChat({ group, messageId }: { group: ChatGroup; messageId?: string }) {
  const chat = useGroupChat({ groupId: group.id, initialMessageId: messageId });
  useSyncChatStyle(group.cid);

  const layout = useChatLayout();
  const { quotedMessage, onClearQuote, onQuote } = useQuotedMessage({
    chatId: chat.chatId,
    quoteAtom: chat.quote,
    layout,
  });
  const { openMenu, closeMenu, overlay: menuOverlay } = useMessageMenuOverlay();

  const [isMentionSheetOpen, setIsMentionSheetOpen] = useState(false);
  const openMentionSheet = () => {
    Keyboard.dismiss();
    setIsMentionSheetOpen(true);
  };

  useTrackGroupPageView(group.id, '/chat/group');
  useSendPhotoPickedBeforeRestart(chat.chatId, chat);

  return (
    <ChatBackground background={group.background} testID="group-chat-screen">
      <GroupHeader group={group} isGlass={layout.isGlass} isTyping={chat.isTyping} />
      <AvoidingViewChat>
        <GroupMessageList
          group={group}
          chat={chat}
          layout={layout}
          targetId={messageId}
          onQuote={onQuote}
          openMenu={openMenu}
          closeMenu={closeMenu}
        />
        <GroupComposer
          group={group}
          chat={chat}
          layout={layout}
          quoting={{ quotedMessage, onClearQuote }}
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
      {menuOverlay}
      <CrisisInterventionModal visible={chat.crisisModalVisible} onClose={chat.closeCrisisModal} />
      <ErrorModal
        msg={chat.errorMsg}
        handleGenerate={chat.handleGenerate}
        onClose={chat.clearErrorMsg}
      />
    </ChatBackground>
  );
}

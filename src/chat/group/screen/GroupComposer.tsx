import { useMemo } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useSteadyHandlers } from '@/ui/kit/useSteadyHandlers';
import { ChatGlassBar } from '../../composer/ChatGlassBar';
import { ChatLegacyBar } from '../../composer/ChatLegacyBar';
import type { ChatBarProps } from '../../composer/types';
import type { GroupInfo } from '../../message/MessageContext';
import { ChatGlassComposer } from '../../screen/dock/ChatGlassComposer';
import { ChatLegacyComposer } from '../../screen/dock/ChatLegacyComposer';
import type { ChatDock } from '../../screen/dock/useChatDock';
import type { UseGroupChatResult } from '../session/types';
import { GroupActionMenu } from './GroupActionMenu';

interface GroupComposerProps {
  chat: Pick<
    UseGroupChatResult,
    | 'chatId'
    | 'draft'
    | 'handleSubmit'
    | 'handleSendSticker'
    | 'handleSendImage'
    | 'handleSendRecognition'
  >;
  groupInfo: GroupInfo;
  dock: ChatDock;
  quoting: Pick<ChatBarProps, 'quotedMessage' | 'onClearQuote'>;
  mentions: readonly string[];
  onMentionTrigger: () => void;
}

/** The text field and the buttons to write to the group. */
export function GroupComposer({
  chat,
  groupInfo,
  dock,
  quoting,
  mentions,
  onMentionTrigger,
}: GroupComposerProps) {
  const { bottom } = useSafeAreaInsets();

  const handlers = useSteadyHandlers({
    // The composer keeps its text if this returns false.
    handleSubmit: (...text: Parameters<typeof chat.handleSubmit>) =>
      chat.handleSubmit(...text) ?? false,
    handleSendSticker: chat.handleSendSticker,
    handleSendRecognition: (action: Parameters<typeof chat.handleSendRecognition>[0]) =>
      chat.handleSendRecognition(action),
    handleSendImage: chat.handleSendImage,
    onClearQuote: quoting.onClearQuote,
    onMentionTrigger,
    onFocus: dock.stayAtEnd,
    renderActionMenu: ((menu) => (
      <GroupActionMenu {...menu} groupInfo={groupInfo} />
    )) satisfies ChatBarProps['renderActionMenu'],
  });
  const trackContext = useMemo(() => ({ group_info: groupInfo }), [groupInfo]);
  const bar: ChatBarProps = {
    ...handlers,
    ref: dock.composer,
    chatId: chat.chatId,
    draft: chat.draft,
    quotedMessage: quoting.quotedMessage,
    trackContext,
    mentions,
  };

  if (!dock.isGlass) {
    return (
      <ChatLegacyComposer bottomInset={bottom}>
        <ChatLegacyBar {...bar} />
      </ChatLegacyComposer>
    );
  }
  return (
    <ChatGlassComposer bottomInset={bottom} onHeightChange={dock.setComposerHeight}>
      <ChatGlassBar {...bar} />
    </ChatGlassComposer>
  );
}

import { useMemo } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { ChatGlassBar } from '../../composer/ChatGlassBar';
import { ChatLegacyBar } from '../../composer/ChatLegacyBar';
import type { ChatBarProps } from '../../composer/types';
import type { GroupAnalyticsInfo } from '../../message/MessageContext';
import { ChatGlassComposer } from '../../screen/layout/ChatGlassComposer';
import { ChatLegacyComposer } from '../../screen/layout/ChatLegacyComposer';
import type { ChatLayout } from '../../screen/layout/useChatLayout';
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
  groupInfo: GroupAnalyticsInfo;
  layout: ChatLayout;
  quoting: Pick<ChatBarProps, 'quotedMessage' | 'onClearQuote'>;
  mentions: readonly string[];
  onMentionTrigger: () => void;
}

export function GroupComposer({
  chat,
  groupInfo,
  layout,
  quoting,
  mentions,
  onMentionTrigger,
}: GroupComposerProps) {
  const { bottom } = useSafeAreaInsets();

  const handlers = useStableCallbacks({
    // False means that nothing was sent, so the composer keeps its text.
    handleSubmit: (...text: Parameters<typeof chat.handleSubmit>) =>
      chat.handleSubmit(...text) ?? false,
    handleSendSticker: chat.handleSendSticker,
    handleSendRecognition: (action: Parameters<typeof chat.handleSendRecognition>[0]) =>
      chat.handleSendRecognition(action),
    handleSendImage: chat.handleSendImage,
    onClearQuote: quoting.onClearQuote,
    onMentionTrigger,
    onFocus: layout.stayAtEnd,
    renderActionMenu: ((menu) => (
      <GroupActionMenu {...menu} groupInfo={groupInfo} />
    )) satisfies ChatBarProps['renderActionMenu'],
  });
  const trackContext = useMemo(() => ({ group_info: groupInfo }), [groupInfo]);
  const bar: ChatBarProps = {
    ...handlers,
    ref: layout.composer,
    chatId: chat.chatId,
    draft: chat.draft,
    quotedMessage: quoting.quotedMessage,
    trackContext,
    mentions,
  };

  if (!layout.isGlass) {
    return (
      <ChatLegacyComposer bottomInset={bottom}>
        <ChatLegacyBar {...bar} />
      </ChatLegacyComposer>
    );
  }
  return (
    <ChatGlassComposer bottomInset={bottom} onHeightChange={layout.setComposerHeight}>
      <ChatGlassBar {...bar} />
    </ChatGlassComposer>
  );
}

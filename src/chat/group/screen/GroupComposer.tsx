import { useMemo } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { buildGroupTrackInfo } from '@/core/analytics';
import type { ChatGroup } from '@/model';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { ChatGlassBar } from '../../composer/ChatGlassBar';
import { ChatLegacyBar } from '../../composer/ChatLegacyBar';
import type { ChatBarProps } from '../../composer/types';
import { ChatGlassComposer } from '../../screen/layout/ChatGlassComposer';
import { ChatLegacyComposer } from '../../screen/layout/ChatLegacyComposer';
import type { ChatLayout } from '../../screen/layout/useChatLayout';
import { getMentionableNames } from '../members/toggleFriend';
import type { UseGroupChatResult } from '../session/types';
import { GroupActionMenu } from './GroupActionMenu';
import { useInsertPendingMention } from './pendingMention';

interface GroupComposerProps {
  group: ChatGroup;
  chat: Pick<
    UseGroupChatResult,
    | 'chatId'
    | 'draft'
    | 'handleSubmit'
    | 'handleSendSticker'
    | 'handleSendImage'
    | 'handleSendRecognition'
  >;
  layout: ChatLayout;
  quoting: Pick<ChatBarProps, 'quotedMessage' | 'onClearQuote'>;
  /** Called when the user types "@". */
  onMentionTrigger: () => void;
}

export function GroupComposer({
  group,
  chat,
  layout,
  quoting,
  onMentionTrigger,
}: GroupComposerProps) {
  const { bottom } = useSafeAreaInsets();
  const groupInfo = useMemo(() => buildGroupTrackInfo(group), [group]);
  const mentions = useMemo(() => getMentionableNames(group.members), [group.members]);
  useInsertPendingMention(layout.composer);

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

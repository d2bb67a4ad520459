import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { Contact } from '@/model';
import { isChatBlocked } from '@/roles/contacts';
import { ChatGlassBar } from '../../composer/ChatGlassBar';
import { ChatLegacyBar } from '../../composer/ChatLegacyBar';
import type { ChatBarProps } from '../../composer/types';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import type { UseChatResult } from '../../session/types';
import type { ChatSendPermission } from '../chatAvailability';
import { ChatGlassComposer } from './ChatGlassComposer';
import { ChatLegacyComposer } from './ChatLegacyComposer';
import type { ChatLayout } from './useChatLayout';
import { useWaitForModeration } from './useWaitForModeration';

interface ChatComposerProps {
  chatId: string;
  chat: Pick<
    UseChatResult,
    | 'messages'
    | 'draft'
    | 'handleSubmit'
    | 'handleSendSticker'
    | 'handleSendImage'
    | 'handleSendRecognition'
  >;
  contact?: Contact;
  availability: ChatSendPermission;
  layout: ChatLayout;
  quoteProps: Pick<ChatBarProps, 'quotedMessage' | 'onClearQuote'>;
  handleGenerate: ChatBarProps['handleGenerate'];
  onEasterEggTrigger: ChatBarProps['onEasterEggTrigger'];
}

/** The composer of a chat with one role, or a note that explains why the user cannot write. */
export function ChatComposer({
  chatId,
  chat,
  contact,
  availability,
  layout,
  quoteProps,
  handleGenerate,
  onEasterEggTrigger,
}: ChatComposerProps) {
  const { bottom } = useSafeAreaInsets();
  const { canSendMessages, isRoleUnavailable, blockedStatusText } = availability;
  const { handleSendSticker, handleSendImage, handleSendRecognition } = chat;
  const waitForApproval = useWaitForModeration(chatId, chat.messages);

  const handlers = useStableCallbacks({
    // If nothing was sent, `handleSubmit` returns undefined, but the composer expects `false`.
    handleSubmit: (...text: Parameters<typeof chat.handleSubmit>) =>
      chat.handleSubmit(...text) ?? false,
    waitForApproval,
    handleSendSticker,
    handleSendImage,
    handleSendRecognition,
    handleGenerate,
    onEasterEggTrigger,
    onClearQuote: quoteProps.onClearQuote,
    onFocus: layout.stayAtEnd,
  });
  const barProps: ChatBarProps = {
    ...handlers,
    ref: layout.composer,
    chatId,
    draft: chat.draft,
    quotedMessage: quoteProps.quotedMessage,
    blockedByUser: contact?.blockedByUser,
    chatBlocked: isChatBlocked(contact),
    blockedStatusText,
  };
  const composerProps = { hideComposer: !canSendMessages, blockedStatusText, bottomInset: bottom };

  if (!layout.isGlass) {
    return (
      <ChatLegacyComposer
        {...composerProps}
        composerBannerVariant={isRoleUnavailable ? 'audit' : 'legacy'}
      >
        <ChatLegacyBar {...barProps} />
      </ChatLegacyComposer>
    );
  }
  return (
    <ChatGlassComposer
      {...composerProps}
      composerBannerVariant={isRoleUnavailable ? 'audit' : 'glass'}
      onHeightChange={layout.setComposerHeight}
    >
      <ChatGlassBar {...barProps} />
    </ChatGlassComposer>
  );
}

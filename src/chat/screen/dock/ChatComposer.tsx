import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { Contact } from '@/model';
import { isChatBlocked } from '@/roles/contacts';
import { ChatGlassBar } from '../../composer/ChatGlassBar';
import { ChatLegacyBar } from '../../composer/ChatLegacyBar';
import type { ChatBarProps } from '../../composer/types';
import { useSteadyHandlers } from '@/ui/kit/useSteadyHandlers';
import type { UseChatResult } from '../../session/types';
import type { ChatStanding } from '../chatStanding';
import { ChatGlassComposer } from './ChatGlassComposer';
import { ChatLegacyComposer } from './ChatLegacyComposer';
import type { ChatDock } from './useChatDock';
import { useTextVerdict } from './useTextVerdict';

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
  standing: ChatStanding;
  dock: ChatDock;
  quoting: Pick<ChatBarProps, 'quotedMessage' | 'onClearQuote'>;
  handleGenerate: ChatBarProps['handleGenerate'];
  onEasterEggTrigger: ChatBarProps['onEasterEggTrigger'];
}

/** The composer, or a note that explains why the user cannot write. */
export function ChatComposer({
  chatId,
  chat,
  contact,
  standing,
  dock,
  quoting,
  handleGenerate,
  onEasterEggTrigger,
}: ChatComposerProps) {
  const { bottom } = useSafeAreaInsets();
  const { canWrite, isAudit, blockedStatusText } = standing;
  const { handleSendSticker, handleSendImage, handleSendRecognition } = chat;
  const hasPassed = useTextVerdict(chatId, chat.messages);

  const handlers = useSteadyHandlers({
    // `handleSubmit` returns no message id if nothing was sent.
    handleSubmit: (...text: Parameters<typeof chat.handleSubmit>) =>
      chat.handleSubmit(...text) ?? false,
    hasPassed,
    handleSendSticker,
    handleSendImage,
    handleSendRecognition,
    handleGenerate,
    onEasterEggTrigger,
    onClearQuote: quoting.onClearQuote,
    onFocus: dock.stayAtEnd,
  });
  const barProps: ChatBarProps = {
    ...handlers,
    ref: dock.composer,
    chatId,
    draft: chat.draft,
    quotedMessage: quoting.quotedMessage,
    blockedByUser: contact?.blockedByUser,
    chatBlocked: isChatBlocked(contact),
    blockedStatusText,
  };
  const place = { hideComposer: !canWrite, blockedStatusText, bottomInset: bottom };

  if (!dock.isGlass) {
    return (
      <ChatLegacyComposer {...place} composerBannerVariant={isAudit ? 'audit' : 'legacy'}>
        <ChatLegacyBar {...barProps} />
      </ChatLegacyComposer>
    );
  }
  return (
    <ChatGlassComposer
      {...place}
      composerBannerVariant={isAudit ? 'audit' : 'glass'}
      onHeightChange={dock.setComposerHeight}
    >
      <ChatGlassBar {...barProps} />
    </ChatGlassComposer>
  );
}

import { View } from 'react-native';
import { checkBalance } from '@/core/balance';
import { getSessionSignal } from '@/core/events';
import { showVoiceTextAtom, store } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID } from '@/model';
import { rgbToHex, useThemeContext } from '@/ui/theme';
import { copyMessage } from '../actions/copyMessage';
import { useFavoriteToggle } from '../actions/useFavoriteToggle';
import { useRowActions } from '../actions/useRowActions';
import { BubbleText } from '../bubble/BubbleText';
import { MessageBubble } from '../bubble/MessageBubble';
import { useBubbleTextColor } from '../bubble/useBubbleTextColor';
import { openEditSheet } from '../edit/editRequest';
import type { MenuHandlers } from '../menu/menuEntries';
import { useMessageContext } from '../MessageContext';
import { TranslationResult, useTranslate } from '../translation';
import { openVoiceChoiceIfMissing } from '../voice/openVoiceChoiceIfMissing';
import { RoleBubble } from './RoleBubble';

interface RoleTextMessageProps {
  content: string;
  error?: boolean;
}

function ErrorBox({ content }: { content: string }) {
  const { colors } = useThemeContext();
  return (
    <View className="rounded-2xl rounded-tl-none bg-danger px-4 py-2">
      <BubbleText sender="role" content={content} textColor={rgbToHex(colors.text)} />
    </View>
  );
}

/**
 * Returns a function that turns the text into a voice message, whose text stays visible below the
 * player. Returns undefined if the chat does not support voice messages.
 */
function useAudioConversion(content: string): (() => Promise<void>) | undefined {
  const { message, contact, convertToAudio } = useMessageContext();
  if (!convertToAudio) return undefined;
  return async () => {
    if (openVoiceChoiceIfMissing(contact)) return;
    const signal = getSessionSignal();
    const hasBalance = await checkBalance();
    if (!hasBalance || signal.aborted) return;
    void convertToAudio(message.id, { content });
    store.set(showVoiceTextAtom, (ids) => [...ids, message.id]);
  };
}

/** A role's text message. Messages of the official assistant have fewer menu entries. */
export function RoleTextMessage({ content, error }: RoleTextMessageProps) {
  const { contact } = useMessageContext();
  const textColor = useBubbleTextColor('role');
  const { messageId, onDelete, onRetry, onQuote } = useRowActions();
  const onToggleFavorite = useFavoriteToggle('text', content);
  const onConvertToAudio = useAudioConversion(content);
  const { onTranslate, onUnTranslate, ...translation } = useTranslate(messageId, content);
  const translate = () => void onTranslate();
  const isAnnouncement = contact?.id === OFFICIAL_ASSISTANT_ID;
  const chatActions: MenuHandlers = {
    onDelete,
    onQuote,
    onConvertToAudio,
    onToggleFavorite,
    onEdit: () => openEditSheet({ content, msgId: messageId }),
  };
  return (
    <View className="gap-1">
      <RoleBubble
        messageType="text"
        onCopy={() => copyMessage(content)}
        onRetry={onRetry}
        onTranslate={translate}
        onUnTranslate={onUnTranslate}
        isTranslated={translation.isTranslated}
        {...(isAnnouncement ? undefined : chatActions)}
      >
        {error ? (
          <ErrorBox content={content} />
        ) : (
          <MessageBubble sender="role">
            <BubbleText sender="role" content={content} textColor={textColor} />
          </MessageBubble>
        )}
      </RoleBubble>
      <TranslationResult {...translation} onRetry={translate} />
    </View>
  );
}

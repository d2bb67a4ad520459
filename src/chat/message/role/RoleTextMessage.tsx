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
import type { MessageMenuHandlers } from '../menu/menuEntries';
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
 * Returns a function that converts the text to a voice message. The text stays visible below the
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

/**
 * A text message from a role. For messages from the official assistant, the menu has fewer buttons.
 */
export function RoleTextMessage({ content, error }: RoleTextMessageProps) {
  const { contact } = useMessageContext();
  const textColor = useBubbleTextColor('role');
  const { messageId, onDelete, onRetry, onQuote } = useRowActions();
  const onToggleFavorite = useFavoriteToggle('text', content);
  const onConvertToAudio = useAudioConversion(content);
  const { onTranslate, onUnTranslate, ...translation } = useTranslate(messageId, content);
  const translate = () => void onTranslate();
  const isAnnouncement = contact?.id === OFFICIAL_ASSISTANT_ID;
  const chatActions: MessageMenuHandlers = {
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

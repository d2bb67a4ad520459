import { View } from 'react-native';
import { checkBalance } from '@/core/balance';
import { runInBackground } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { OFFICIAL_ASSISTANT_ID } from '@/model';
import { rgbToHex, useThemeContext } from '@/ui/theme';
import { copyMessage } from '../actions/copyMessage';
import { useFavoriteToggle } from '../actions/useFavoriteToggle';
import { useRowActions } from '../actions/useRowActions';
import { BubbleText } from '../bubble/BubbleText';
import { MessageBubble } from '../bubble/MessageBubble';
import { useBubbleTextColor } from '../bubble/useBubbleTextColor';
import { openEditSheet } from '../edit/editedMessage';
import type { MessageMenuHandlers } from '../menu/menuEntries';
import { useMessageContext } from '../MessageContext';
import { TranslationResult, useTranslate } from '../translation';
import { openVoiceChoiceIfMissing } from '../voice/openVoiceChoiceIfMissing';
import { showTranscript } from '../voice/VoiceTranscript';
import { RoleBubble } from './RoleBubble';

interface RoleTextMessageProps {
  content: string;
  /**
   * Whether to show the text in a red box, because the role's reply is an error. The menu is the
   * same as for other texts.
   */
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
function useConvertToVoiceMessage(content: string): (() => Promise<void>) | undefined {
  const { message, contact, convertToAudio } = useMessageContext();
  if (!convertToAudio) return undefined;
  return async () => {
    if (openVoiceChoiceIfMissing(contact)) return;
    const signal = getSessionSignal();
    const hasBalance = await checkBalance();
    if (!hasBalance || signal.aborted) return;
    // The screen shows the converted message at once, so open its transcript without waiting until
    // the change is stored.
    runInBackground(Promise.resolve(convertToAudio(message.id, { content })), {
      module: 'RoleTextMessage',
      operation: 'convertToAudio',
    });
    showTranscript(message.id);
  };
}

/**
 * A text message from a role. For messages from the official assistant, the menu has fewer buttons.
 */
export function RoleTextMessage({ content, error }: RoleTextMessageProps) {
  const { contact } = useMessageContext();
  const textColor = useBubbleTextColor('role');
  const { messageId, onDelete, onRetry, onQuote } = useRowActions();
  const onToggleFavorite = useFavoriteToggle({ type: 'text', content });
  const onConvertToAudio = useConvertToVoiceMessage(content);
  const { onTranslate, onUnTranslate, ...translation } = useTranslate(messageId, content);
  const translate = () => void onTranslate();
  const isAnnouncement = contact?.id === OFFICIAL_ASSISTANT_ID;
  const chatActions: MessageMenuHandlers = isAnnouncement
    ? {}
    : {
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
        {...chatActions}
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

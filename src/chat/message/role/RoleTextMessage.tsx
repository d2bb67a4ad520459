import { View } from 'react-native';
import { OFFICIAL_ASSISTANT_ID } from '@/model';
import { rgbToHex, useThemeContext } from '@/ui/theme';
import { copyMessage } from '../actions/copyMessage';
import { useFavoriteToggle } from '../actions/useFavoriteToggle';
import { useRowActions } from '../actions/useRowActions';
import { MessageBubble } from '../bubble/MessageBubble';
import { BubbleText } from '../bubble/BubbleText';
import { useTextColor } from '../bubble/useTextColor';
import { openEditSheet } from '../edit/editRequest';
import { useMessageContext } from '../MessageContext';
import { TranslationResult, useTranslate } from '../translation';
import { RoleBubble } from './RoleBubble';
import { useAudioConversion } from './useAudioConversion';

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

/** What a role wrote. The official assistant's announcements can only be read. */
export function RoleTextMessage({ content, error }: RoleTextMessageProps) {
  const { contact } = useMessageContext();
  const textColor = useTextColor('role');
  const { messageId, onDelete, onRetry, onQuote } = useRowActions();
  const onToggleFavorite = useFavoriteToggle('text', content);
  const onConvertToAudio = useAudioConversion(content);
  const { onTranslate, onUnTranslate, ...translation } = useTranslate(messageId, content);
  const translate = () => void onTranslate();
  const conversation = {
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
        {...(contact?.id !== OFFICIAL_ASSISTANT_ID && conversation)}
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

import { View } from 'react-native';
import { rgbToHex, useThemeContext } from '@/ui/theme';
import { BubbleText } from '../bubble/BubbleText';
import { MessageBubble } from '../bubble/MessageBubble';
import { useBubbleTextColor } from '../bubble/useBubbleTextColor';
import { useMessageContext } from '../MessageContext';
import { TranslationResult, useTranslate } from '../translation';
import { RoleBubble } from './RoleBubble';
import { useTextMessageMenuHandlers } from './useTextMessageMenuHandlers';

interface RoleTextMessageProps {
  content: string;
  /** Whether the text is an error message, which is shown in a red box. */
  error?: boolean;
}

function ErrorBubble({ content }: { content: string }) {
  const { colors } = useThemeContext();
  return (
    <View className="rounded-2xl rounded-tl-none bg-danger px-4 py-2">
      <BubbleText sender="role" content={content} textColor={rgbToHex(colors.text)} />
    </View>
  );
}

/** A text message from a role, with its translation if the user has requested one. */
export function RoleTextMessage({ content, error }: RoleTextMessageProps) {
  const { message } = useMessageContext();
  const textColor = useBubbleTextColor('role');
  const menu = useTextMessageMenuHandlers(content);
  const { onTranslate, onUnTranslate, ...translation } = useTranslate(message.id, content);
  return (
    <View className="gap-1">
      <RoleBubble
        {...menu}
        messageType="text"
        onTranslate={onTranslate}
        onUnTranslate={onUnTranslate}
        isTranslated={translation.isTranslated}
      >
        {error ? (
          <ErrorBubble content={content} />
        ) : (
          <MessageBubble sender="role">
            <BubbleText sender="role" content={content} textColor={textColor} />
          </MessageBubble>
        )}
      </RoleBubble>
      <TranslationResult {...translation} onRetry={onTranslate} />
    </View>
  );
}

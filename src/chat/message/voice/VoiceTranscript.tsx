import { View } from 'react-native';
import { ThemedText } from '@/ui/kit';
import { useTheme } from '@/ui/theme';
import { useChatStyleConfig } from '../style/useChatStyleConfig';
import { copyMessage } from '../actions/copyMessage';
import type { MessageMenuHandlers } from '../menu/menuEntries';
import { MessageContextMenu } from '../menu/MessageContextMenu';
import { MsgTag } from '../receipt/MsgTag';
import { TranslationResult, useTranslate } from '../translation';
import type { VoiceMessageOrRecording } from './readVoice';
import { useBubbleColors } from '../style/useBubbleColors';

interface VoiceTranscriptProps {
  action: VoiceMessageOrRecording;
  transcript: string;
  actions: MessageMenuHandlers & { messageId: string };
}

function useTranscriptStyle(isUser: boolean) {
  const { colorScheme } = useTheme();
  const { customBubbleStyle } = useChatStyleConfig();
  const colors = useBubbleColors();
  if (isUser) {
    return {
      box: { backgroundColor: colors.selfBackgroundColor, borderColor: colors.selfBorderColor },
      textColor: colors.selfTextColor,
    };
  }
  const borderColor =
    customBubbleStyle?.otherBorderColor ||
    (colorScheme === 'light' ? '#EADDD9' : colors.otherBorderColor);
  return {
    box: { backgroundColor: colors.otherBackgroundColor, borderColor },
    textColor: colors.otherTextColor,
  };
}

/** The transcript of a voice message, in a separate bubble. */
export function VoiceTranscript({ action, transcript, actions }: VoiceTranscriptProps) {
  const isUser = action.type === 'user_voice';
  const { box: bubbleStyle, textColor } = useTranscriptStyle(isUser);
  const { onTranslate, onUnTranslate, ...translation } = useTranslate(
    actions.messageId,
    isUser ? undefined : action.content,
  );
  const tag = <MsgTag right={isUser} hideBasicInfo />;
  return (
    <>
      <View className="flex-row items-center gap-2">
        {isUser ? tag : null}
        <MessageContextMenu
          {...actions}
          messageType={action.type}
          onCopy={() => copyMessage(transcript)}
          onTranslate={isUser ? undefined : () => void onTranslate()}
          onUnTranslate={isUser ? undefined : onUnTranslate}
          isTranslated={translation.isTranslated}
        >
          <View className="max-w-[272px] rounded-2xl border px-4 py-2" style={bubbleStyle}>
            <ThemedText color={textColor}>{transcript}</ThemedText>
          </View>
        </MessageContextMenu>
        {isUser ? null : tag}
      </View>
      {isUser ? null : <TranslationResult {...translation} onRetry={() => void onTranslate()} />}
    </>
  );
}

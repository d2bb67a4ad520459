import { View } from 'react-native';
import { ThemedText } from '@/ui/kit';
import { useTheme } from '@/ui/theme';
import { useChatStyleConfig } from '../style/useChatStyleConfig';
import { copyMessage } from '../actions/copyMessage';
import type { MessageMenuHandlers } from '../menu/menuEntries';
import { MessageContextMenu } from '../menu/MessageContextMenu';
import { useMessageContext } from '../MessageContext';
import { MsgTag } from '../receipt/MsgTag';
import { TranslationResult, useTranslate } from '../translation';
import type { AnyVoiceMessageContent } from './getVoiceMessageDetails';
import { useBubbleColors } from '../style/useBubbleColors';

function useTranscriptStyle(isFromUser: boolean) {
  const { colorScheme } = useTheme();
  const { customBubbleStyle } = useChatStyleConfig();
  const colors = useBubbleColors();
  if (isFromUser) {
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

interface TranscriptBubbleProps {
  type: AnyVoiceMessageContent['type'];
  /** The spoken text, or a translated placeholder if no text was recognised. */
  transcript: string;
  menu: MessageMenuHandlers & { isTranslated?: boolean };
}

function TranscriptBubble({ type, transcript, menu }: TranscriptBubbleProps) {
  const isFromUser = type === 'user_voice';
  const { box, textColor } = useTranscriptStyle(isFromUser);
  const tag = <MsgTag right={isFromUser} hideBasicInfo />;
  return (
    <View className="flex-row items-center gap-2">
      {isFromUser ? tag : null}
      <MessageContextMenu {...menu} messageType={type} onCopy={() => copyMessage(transcript)}>
        <View className="max-w-[272px] rounded-2xl border px-4 py-2" style={box}>
          <ThemedText color={textColor}>{transcript}</ThemedText>
        </View>
      </MessageContextMenu>
      {isFromUser ? null : tag}
    </View>
  );
}

interface TranslatableTranscriptProps extends Omit<TranscriptBubbleProps, 'type'> {
  /** The spoken text, to be translated. Unlike `transcript`, this is never a placeholder. */
  textToTranslate: string;
}

/** The transcript of a role's voice message, which the user can have translated. */
function TranslatableTranscript({
  textToTranslate,
  transcript,
  menu,
}: TranslatableTranscriptProps) {
  const { message } = useMessageContext();
  const { onTranslate, onUnTranslate, ...translation } = useTranslate(message.id, textToTranslate);
  const { isTranslated } = translation;
  return (
    <>
      <TranscriptBubble
        type="voice_message"
        transcript={transcript}
        menu={{ ...menu, onTranslate, onUnTranslate, isTranslated }}
      />
      <TranslationResult {...translation} onRetry={onTranslate} />
    </>
  );
}

interface VoiceTranscriptProps extends Omit<TranscriptBubbleProps, 'type'> {
  action: AnyVoiceMessageContent;
}

/** The transcript of a voice message, in a separate bubble. */
export const VoiceTranscript = ({ action, ...bubble }: VoiceTranscriptProps) =>
  action.type === 'user_voice' ? (
    <TranscriptBubble type="user_voice" {...bubble} />
  ) : (
    <TranslatableTranscript textToTranslate={action.content} {...bubble} />
  );

import { atom } from 'jotai';
import { useMemo } from 'react';
import { View } from 'react-native';
import { showVoiceTextAtom, store, useAtomValue } from '@/core/state';
import { ThemedText } from '@/ui/kit';
import { useTheme } from '@/ui/theme';
import { useChatStyleConfig } from '../style/useChatStyleConfig';
import { copyMessage } from '../actions/copyMessage';
import type { MessageMenuHandlers } from '../menu/menuEntries';
import { MessageContextMenu } from '../menu/MessageContextMenu';
import { MsgTag } from '../receipt/MsgTag';
import { TranslationResult, useTranslate } from '../translation';
import type { VoiceMessageOrRecording } from './getVoiceMessageDetails';
import { useBubbleColors } from '../style/useBubbleColors';

/* `showVoiceTextAtom` keeps the ids of messages with a visible transcript when the chat closes. */

export const showTranscript = (messageId: string): void =>
  store.set(showVoiceTextAtom, (ids) => (ids.includes(messageId) ? ids : [...ids, messageId]));

export const hideTranscript = (messageId: string): void =>
  store.set(showVoiceTextAtom, (ids) => ids.filter((id) => id !== messageId));

/**
 * Returns whether the transcript of a voice message is shown. The row does not re-render when the
 * transcript of another message is opened.
 */
export function useIsTranscriptShown(messageId: string): boolean {
  const isShownAtom = useMemo(
    () => atom((get) => get(showVoiceTextAtom).includes(messageId)),
    [messageId],
  );
  return useAtomValue(isShownAtom);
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

interface TranscriptBubbleProps {
  type: VoiceMessageOrRecording['type'];
  transcript: string;
  menu: MessageMenuHandlers & { messageId: string; isTranslated?: boolean };
}

/** A bubble with the transcript of a voice message, and the menu of this bubble. */
function TranscriptBubble({ type, transcript, menu }: TranscriptBubbleProps) {
  const isUser = type === 'user_voice';
  const { box, textColor } = useTranscriptStyle(isUser);
  const tag = <MsgTag right={isUser} hideBasicInfo />;
  return (
    <View className="flex-row items-center gap-2">
      {isUser ? tag : null}
      <MessageContextMenu {...menu} messageType={type} onCopy={() => copyMessage(transcript)}>
        <View className="max-w-[272px] rounded-2xl border px-4 py-2" style={box}>
          <ThemedText color={textColor}>{transcript}</ThemedText>
        </View>
      </MessageContextMenu>
      {isUser ? null : tag}
    </View>
  );
}

interface VoiceTranscriptProps extends Omit<TranscriptBubbleProps, 'type'> {
  action: VoiceMessageOrRecording;
}

/** The transcript of a role's voice message, which the user can have translated. */
function SpeechTranscript({ action, transcript, menu }: VoiceTranscriptProps) {
  const text = action.type === 'voice_message' ? action.content : undefined;
  const { onTranslate, onUnTranslate, ...translation } = useTranslate(menu.messageId, text);
  const translate = () => void onTranslate();
  const { isTranslated } = translation;
  return (
    <>
      <TranscriptBubble
        type="voice_message"
        transcript={transcript}
        menu={{ ...menu, onTranslate: translate, onUnTranslate, isTranslated }}
      />
      <TranslationResult {...translation} onRetry={translate} />
    </>
  );
}

/** The transcript of a voice message, in a separate bubble. */
export const VoiceTranscript = (props: VoiceTranscriptProps) =>
  props.action.type === 'user_voice' ? (
    <TranscriptBubble type="user_voice" transcript={props.transcript} menu={props.menu} />
  ) : (
    <SpeechTranscript {...props} />
  );

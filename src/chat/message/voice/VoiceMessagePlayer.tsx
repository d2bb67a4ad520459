import { useFocusEffect } from 'expo-router';
import { useCallback, type ReactNode } from 'react';
import { View, type StyleProp, type ViewStyle } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useVoiceClipPlayer } from '@/platform/audio';
import { Button, ThemedActivityIndicator, ThemedText } from '@/ui/kit';
import { useBubbleTextColor } from '../bubble/useBubbleTextColor';
import { LONG_PRESS_DELAY_MS, useBubbleLongPress } from '../menu/bubbleLongPress';
import { useMessageContext } from '../MessageContext';
import { useBubbleColors } from '../style/useBubbleColors';
import { getExtraVoiceBubbleWidth } from './getExtraVoiceBubbleWidth';
import { VoicePlaybackIcon } from './VoicePlaybackIcon';

interface VoiceMessagePlayerProps {
  /** The URI of a local file, or the URL of a file on a server. */
  url?: string;
  /** The duration in seconds. */
  duration?: number;
  isUser?: boolean;
  isUserVoiceProcessing?: boolean;
  /** Whether loading the audio has failed. If true, hides the loading indicator. */
  hasFailed?: boolean;
  /** The time and the read receipt, if the chat's style shows them inside the bubble. */
  embeddedReadReceipt?: ReactNode;
  fixedColors?: { backgroundColor: string; borderColor: string; textColor: string };
  /** Whether a surrounding bubble already draws a frame. */
  isInsideBubble?: boolean;
  style?: StyleProp<ViewStyle>;
  /** Whether the button is disabled, because the audio will never be available. */
  disabled?: boolean;
  /** Called when the user presses the button, but the audio is not available yet. */
  onPressWithoutAudio?: () => void;
}

/**
 * Extends the button over the padding of the surrounding bubble, so that a press anywhere in the
 * bubble plays the message.
 */
const FILL_BUBBLE_CLASSES = '-mx-3.5 -my-2 px-3.5 py-2';

function useFrameStyle({ isUser, fixedColors, isInsideBubble }: VoiceMessagePlayerProps) {
  const colors = useBubbleColors();
  if (isInsideBubble) return undefined;
  const { backgroundColor, borderColor } = fixedColors ?? {
    backgroundColor: isUser ? colors.selfBackgroundColor : colors.otherBackgroundColor,
    borderColor: isUser ? colors.selfBorderColor : colors.otherBorderColor,
  };
  return { backgroundColor, borderColor };
}

/** A button that plays a voice message from the start. The button is wider for longer messages. */
export function VoiceMessagePlayer(props: VoiceMessagePlayerProps) {
  const { url, duration, isUser = false, isUserVoiceProcessing, embeddedReadReceipt } = props;
  const { t } = useTranslation();
  const { message } = useMessageContext();
  const { isPlaying, isLoading, toggle, pause } = useVoiceClipPlayer(url, 'vmp-');
  const openMenu = useBubbleLongPress();
  const frame = useFrameStyle(props);
  const bubbleTextColor = useBubbleTextColor(isUser ? 'user' : 'role');
  const color = props.fixedColors?.textColor ?? bubbleTextColor;
  useFocusEffect(useCallback(() => pause, [pause]));

  const handlePress = () => {
    const hasStarted = toggle();
    if (!url) props.onPressWithoutAudio?.();
    if (hasStarted) {
      const content_info = { id: message.id, type: 'MESSAGE' };
      sensorTrack.click('play_message_click', { content_info });
    }
  };

  const seconds = duration ? `${Math.ceil(duration)}"` : '';
  const icon = (
    // Give the icon and the waveform the same fixed width, so that the layout does not move when
    // playback starts.
    <View className="w-[26px] items-center">
      <VoicePlaybackIcon isPlaying={isPlaying} color={color} size={24} waveHeight={20} />
    </View>
  );
  const hasSpinner = isUserVoiceProcessing || (!props.hasFailed && (isLoading || !seconds));
  const label = hasSpinner ? (
    <ThemedActivityIndicator size="small" variant="muted" />
  ) : (
    <ThemedText color={color}>{seconds}</ThemedText>
  );
  const spacer = <View style={{ minWidth: getExtraVoiceBubbleWidth(duration) }} />;

  return (
    <Button
      accessibilityLabel={`${t('语音')} ${seconds}`.trim()}
      aria-pressed={isPlaying}
      aria-busy={isLoading || isUserVoiceProcessing}
      className={cn(
        'min-h-6 justify-start gap-2',
        frame
          ? cn('rounded-2xl border px-4 py-2', isUser ? 'rounded-tr-none' : 'rounded-tl-none')
          : FILL_BUBBLE_CLASSES,
      )}
      style={[frame, props.style]}
      disabled={props.disabled}
      onPress={handlePress}
      onLongPress={openMenu}
      delayLongPress={LONG_PRESS_DELAY_MS}
    >
      {isUser ? spacer : icon}
      {isUser && !embeddedReadReceipt ? icon : null}
      {label}
      {isUser ? null : spacer}
      {embeddedReadReceipt ? (
        <View className="flex-row items-center gap-2 self-end">
          {isUser ? icon : null}
          <View className="self-end">{embeddedReadReceipt}</View>
        </View>
      ) : null}
    </Button>
  );
}

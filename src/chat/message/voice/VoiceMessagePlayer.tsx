import type { ReactNode } from 'react';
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
import { usePauseOnBlur } from './usePauseOnBlur';
import { VoicePlaybackIcon } from './VoicePlaybackIcon';

/**
 * `processing` includes the upload and the transcription of a recording. Audio that is `ready` may
 * still have to be downloaded.
 */
export type VoiceAudioStatus = 'processing' | 'ready' | 'failed';

interface VoiceMessagePlayerProps {
  /** The URI of a local file, or the URL of a file on a server. */
  url?: string;
  /** The duration in seconds. */
  duration?: number;
  status?: VoiceAudioStatus;
  isUser?: boolean;
  /** The time and the read receipt, if the chat's style shows them inside the bubble. */
  embeddedReadReceipt?: ReactNode;
  fixedColors?: { backgroundColor: string; borderColor: string; textColor: string };
  /** Whether a surrounding bubble already draws a frame. */
  isInsideBubble?: boolean;
  style?: StyleProp<ViewStyle>;
  disabled?: boolean;
  /** Called when the user presses the button, but there is no `url` yet. */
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
  const { url, duration, status = 'ready', isUser = false, embeddedReadReceipt } = props;
  const { t } = useTranslation();
  const { message } = useMessageContext();
  const { isPlaying, isLoading, toggle, pause } = useVoiceClipPlayer(url, 'voice-message-');
  const openMenu = useBubbleLongPress();
  const frame = useFrameStyle(props);
  const bubbleTextColor = useBubbleTextColor(isUser ? 'user' : 'role');
  const color = props.fixedColors?.textColor ?? bubbleTextColor;
  usePauseOnBlur(pause);

  const handlePress = () => {
    const hasStarted = toggle();
    if (!url) props.onPressWithoutAudio?.();
    if (hasStarted) {
      const content_info = { id: message.id, type: 'MESSAGE' };
      sensorTrack.click('play_message_click', { content_info });
    }
  };

  const isBusy = status === 'processing' || (status === 'ready' && isLoading);
  const seconds = duration ? `${Math.ceil(duration)}"` : '';
  const label = isBusy ? (
    <ThemedActivityIndicator size="small" variant="muted" />
  ) : (
    <ThemedText color={color}>{seconds}</ThemedText>
  );
  const icon = (
    // Give the icon and the waveform the same fixed width, so that the layout does not move when
    // playback starts.
    <View className="w-[26px] items-center">
      <VoicePlaybackIcon isPlaying={isPlaying} color={color} size={24} waveHeight={20} />
    </View>
  );
  const spacer = <View style={{ minWidth: getExtraVoiceBubbleWidth(duration) }} />;
  const receipt = embeddedReadReceipt ? (
    <View className="self-end">{embeddedReadReceipt}</View>
  ) : null;

  const renderRoleRow = () => (
    <>
      {icon}
      {label}
      {spacer}
      {receipt}
    </>
  );
  const renderUserRow = () =>
    receipt ? (
      <>
        {spacer}
        {label}
        <View className="flex-row items-center gap-2 self-end">
          {icon}
          {receipt}
        </View>
      </>
    ) : (
      <>
        {spacer}
        {icon}
        {label}
      </>
    );

  return (
    <Button
      accessibilityLabel={`${t('语音')} ${seconds}`.trim()}
      aria-pressed={isPlaying}
      aria-busy={isBusy}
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
      {isUser ? renderUserRow() : renderRoleRow()}
    </Button>
  );
}

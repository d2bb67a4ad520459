import { useFocusEffect } from 'expo-router';
import { useCallback, type ReactNode } from 'react';
import { View, type StyleProp, type ViewStyle } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useVoiceClip } from '@/platform/audio';
import { Button, ThemedActivityIndicator, ThemedText } from '@/ui/kit';
import { useTextColor } from '../bubble/useTextColor';
import { HOLD_MS, useHold } from '../menu/hold';
import { useMessageContext } from '../MessageContext';
import { useBubbleColors } from '../style/useBubbleColors';
import { getSpacerWidth } from './getSpacerWidth';
import { VoiceGlyph } from './VoiceGlyph';

interface VoiceMessagePlayerProps {
  /** A file of the device or a full address. */
  url?: string;
  /** Seconds. */
  duration?: number;
  isUser?: boolean;
  isUserVoiceProcessing?: boolean;
  /** The sound could not be had: nothing is on its way. */
  hasFailed?: boolean;
  /** Time and read mark, where the chat's style has them inside the bubble. */
  embeddedReadReceipt?: ReactNode;
  fixedColors?: { backgroundColor: string; borderColor: string; textColor: string };
  /** Stands in a bubble that has its own frame. */
  noFrame?: boolean;
  style?: StyleProp<ViewStyle>;
  /** There is no sound, and none will come. */
  disabled?: boolean;
  /** Told of a press while there is no sound to play. */
  onPressSilent?: () => void;
}

/** Covers the bubble around it up to its edges, so that all of it can be pressed. */
const INSIDE_FRAME = '-mx-3.5 -my-2 px-3.5 py-2';

function useFrameStyle({ isUser, fixedColors, noFrame }: VoiceMessagePlayerProps) {
  const colors = useBubbleColors();
  if (noFrame) return undefined;
  const { backgroundColor, borderColor } = fixedColors ?? {
    backgroundColor: isUser ? colors.selfBackgroundColor : colors.otherBackgroundColor,
    borderColor: isUser ? colors.selfBorderColor : colors.otherBorderColor,
  };
  return { backgroundColor, borderColor };
}

/** A voice that a press plays from its beginning, as long as its words take. */
export function VoiceMessagePlayer(props: VoiceMessagePlayerProps) {
  const { url, duration, isUser = false, isUserVoiceProcessing, embeddedReadReceipt } = props;
  const { t } = useTranslation();
  const { message } = useMessageContext();
  const { isPlaying, isWaiting, toggle, pause } = useVoiceClip(url, 'vmp-');
  const hold = useHold();
  const frame = useFrameStyle(props);
  const ownColor = useTextColor(isUser ? 'user' : 'role');
  const color = props.fixedColors?.textColor ?? ownColor;
  useFocusEffect(useCallback(() => pause, [pause]));

  const press = () => {
    const hasStarted = toggle();
    if (!url) props.onPressSilent?.();
    if (!hasStarted) return;
    sensorTrack.click('play_message_click', { content_info: { id: message.id, type: 'MESSAGE' } });
  };

  const seconds = duration ? `${Math.ceil(duration)}"` : '';
  const glyph = (
    // As wide as the waves, so that nothing moves when they come.
    <View className="w-[26px] items-center">
      <VoiceGlyph isPlaying={isPlaying} color={color} size={24} waveHeight={20} />
    </View>
  );
  const isComing = isUserVoiceProcessing || (!props.hasFailed && (isWaiting || !seconds));
  const label = isComing ? (
    <ThemedActivityIndicator size="small" variant="muted" />
  ) : (
    <ThemedText color={color}>{seconds}</ThemedText>
  );
  const spacer = <View style={{ minWidth: getSpacerWidth(duration) }} />;

  return (
    <Button
      accessibilityLabel={`${t('语音')} ${seconds}`.trim()}
      aria-pressed={isPlaying}
      aria-busy={isWaiting || isUserVoiceProcessing}
      className={cn(
        'min-h-6 justify-start gap-2',
        frame
          ? cn('rounded-2xl border px-4 py-2', isUser ? 'rounded-tr-none' : 'rounded-tl-none')
          : INSIDE_FRAME,
      )}
      style={[frame, props.style]}
      disabled={props.disabled}
      onPress={press}
      onLongPress={hold}
      delayLongPress={HOLD_MS}
    >
      {isUser ? spacer : glyph}
      {isUser && !embeddedReadReceipt ? glyph : null}
      {label}
      {isUser ? null : spacer}
      {embeddedReadReceipt ? (
        <View className="flex-row items-center gap-2 self-end">
          {isUser ? glyph : null}
          <View className="self-end">{embeddedReadReceipt}</View>
        </View>
      ) : null}
    </Button>
  );
}

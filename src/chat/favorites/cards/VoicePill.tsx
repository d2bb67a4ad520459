import { StyleSheet, View, type GestureResponderEvent } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { FavoriteItem } from '@/model';
import { useVoiceClipPlayer } from '@/platform/audio';
import { Button, ThemedActivityIndicator, ThemedText } from '@/ui/kit';
import { rgbToHex, useThemeContext } from '@/ui/theme';
import { usePauseOnBlur } from '../../message/voice/usePauseOnBlur';
import { VoicePlaybackIcon } from '../../message/voice/VoicePlaybackIcon';
import { getRoleForAnalytics } from './useTranscriptVisibility';

interface VoicePillProps {
  item: FavoriteItem;
  isTall: boolean;
  onLongPress?: (event: GestureResponderEvent) => void;
}

/**
 * The default long-press handler, which does nothing. It is needed because a long press would
 * otherwise trigger `onPress` and play the message.
 */
const ignoreLongPress = () => undefined;

/** Returns the width in points: from 120 for a two-second recording to 220 for a whole minute. */
function getPillWidth(seconds = 0): number {
  const fraction = (Math.ceil(seconds) - 2) / 58;
  return 120 + Math.ceil(Math.min(1, Math.max(0, fraction)) * 100);
}

/** A button that plays the voice message from the start, or pauses it. */
export function VoicePill({ item, isTall, onLongPress = ignoreLongPress }: VoicePillProps) {
  const { t } = useTranslation();
  const { colors } = useThemeContext();
  const { audioUrl, duration, messageId, voiceId } = item;
  const { isPlaying, isLoading, toggle, pause } = useVoiceClipPlayer(audioUrl, 'fav-voice-');
  usePauseOnBlur(pause);

  const press = () => {
    if (!audioUrl) return;
    const hasStarted = toggle();
    if (!hasStarted) return;
    sensorTrack.click('play_message_click', {
      content_info: { id: messageId, type: 'MESSAGE' },
      content_add_info: { id: voiceId, type: 'VOICE' },
      page_info: getRoleForAnalytics(item),
    });
  };

  const color = rgbToHex(colors.text);
  const seconds = duration ? `${Math.ceil(duration)}"` : '';
  return (
    <Button
      accessibilityLabel={`${t('语音')} ${seconds}`.trim()}
      aria-pressed={isPlaying}
      aria-busy={isLoading}
      className={cn(
        'max-w-full justify-start gap-2 rounded-full bg-[#F3F3F3] px-3.5 dark:bg-[#474747]',
        isTall ? 'min-h-12' : 'min-h-11',
      )}
      style={{ width: getPillWidth(duration) }}
      onPress={press}
      onLongPress={onLongPress}
    >
      <View style={StyleSheet.absoluteFill} className="dark:bg-primary/40" />
      <View className="w-[26px] items-center">
        <VoicePlaybackIcon isPlaying={isPlaying} color={color} size={20} waveHeight={18} />
      </View>
      {isLoading ? (
        <ThemedActivityIndicator size="small" variant="muted" />
      ) : (
        <ThemedText type="moment">{seconds}</ThemedText>
      )}
    </Button>
  );
}

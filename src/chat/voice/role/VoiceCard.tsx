import { Pressable, View } from 'react-native';
import { cn } from '@/core/app';
import { sensorTrack } from '@/core/analytics';
import type { Voice } from '@/core/remote-config';
import { PlayIcon } from '@/ui/icons/PlayIcon';
import { ThemedActivityIndicator, ThemedText } from '@/ui/kit';
import { useVoiceSample } from './useVoiceSample';

interface VoiceCardProps {
  voice: Voice;
  isChosen: boolean;
  onChoose: () => void;
}

/** A built-in voice. The user can select the voice even if its sample cannot be played. */
export function VoiceCard({ voice, isChosen, onChoose }: VoiceCardProps) {
  const sample = useVoiceSample(voice.url, isChosen);

  const choose = () => {
    const trackClick = () =>
      sensorTrack.click('content_click', { content_info: { type: 'VOICE', id: voice.id } });
    onChoose();
    trackClick();
    // If this press also starts the voice sample, analytics expects a second click event.
    const hasStarted = sample.toggle();
    if (hasStarted) trackClick();
  };
  return (
    <Pressable
      accessibilityRole="radio"
      aria-checked={isChosen}
      className={cn(
        'min-h-14 w-[48.6%] flex-row items-center gap-2 rounded-[20px] bg-surface py-2 active:opacity-80',
        // The border of a selected card is thicker, so reduce the padding to keep the text in
        // place.
        isChosen ? 'border-2 border-primary px-3' : 'border border-text/10 px-[13px]',
      )}
      onPress={choose}
    >
      <View className="w-6 items-center">
        {sample.isWaiting ? (
          <ThemedActivityIndicator size={20} variant="muted" />
        ) : (
          <PlayIcon playing={sample.isPlaying} />
        )}
      </View>
      <ThemedText
        numberOfLines={2}
        className="flex-1 leading-5"
        color={isChosen ? '#F25483' : undefined}
      >
        {voice.name}
      </ThemedText>
    </Pressable>
  );
}

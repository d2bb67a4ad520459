import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { i18n } from '@/core/i18n';
import { useVoiceClipPlayer } from '@/platform/audio';
import { toast } from '@/platform/toast';
import { PlayRecordingButton } from './PlayRecordingButton';

interface HeartVoiceAudioPlayerProps {
  url: string;
  /** The duration of the recording, in seconds. */
  duration?: number;
  onPlay: () => void;
}

/** Plays the recording in which a role thanks the user for a gift. */
export function HeartVoiceAudioPlayer({ url, duration, onPlay }: HeartVoiceAudioPlayerProps) {
  const { isPlaying, isLoading, hasFailed, toggle, pause } = useVoiceClipPlayer(
    url,
    'gift-cabinet-voice-',
  );
  useFocusEffect(useCallback(() => pause, [pause]));
  useEffect(() => {
    if (hasFailed) toast.error(i18n.t('加载失败'));
  }, [hasFailed]);

  const handlePress = () => {
    if (!isPlaying) onPlay();
    toggle();
  };
  return (
    <PlayRecordingButton
      duration={duration}
      isPlaying={isPlaying}
      isWaiting={isLoading}
      onPress={handlePress}
    />
  );
}

import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { i18n } from '@/core/i18n';
import { useVoiceClip } from '@/platform/audio';
import { toast } from '@/platform/toast';
import { HeartVoicePill } from './HeartVoicePill';

interface HeartVoiceAudioPlayerProps {
  url: string;
  /** In seconds. */
  duration?: number;
  /** Called when the user starts the recording. */
  onPlay: () => void;
}

/** Plays the recording in which a role thanks for a gift. */
export function HeartVoiceAudioPlayer({ url, duration, onPlay }: HeartVoiceAudioPlayerProps) {
  const { isPlaying, isWaiting, hasFailed, toggle, pause } = useVoiceClip(
    url,
    'gift-cabinet-voice-',
  );
  useFocusEffect(useCallback(() => pause, [pause]));
  useEffect(() => {
    if (hasFailed) toast.error(i18n.t('加载失败'));
  }, [hasFailed]);

  const press = () => {
    if (!isPlaying) onPlay();
    toggle();
  };
  return <HeartVoicePill {...{ duration, isPlaying, isWaiting }} onPress={press} />;
}

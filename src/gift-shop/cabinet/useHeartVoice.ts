import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useState, useSyncExternalStore } from 'react';
import { i18n } from '@/core/i18n';
import { setAudioMode, useAudioPlayer, voicePlaybackChannel } from '@/platform/audio';
import { toast } from '@/platform/toast';

const createVoiceId = () => `gift-cabinet-voice-${Math.random().toString(36).slice(2)}`;

/**
 * A recorded voice that loads before anybody asks for it, and is silent while another one plays.
 * It may be asked for from the start.
 */
export function useHeartVoice(url: string, isAskedFor: boolean) {
  const [id] = useState(createVoiceId);
  const { isLoaded, isPlaying, hasFailed, play, pause, seekTo } = useAudioPlayer(url, {
    downloadFirst: true,
  });
  const isItsTurn = useCallback(() => voicePlaybackChannel.currentInstanceId === id, [id]);
  // Whoever has the turn was asked to play, be it loaded or not.
  const hasTurn = useSyncExternalStore(voicePlaybackChannel.subscribe, isItsTurn);

  const start = useCallback(async () => {
    // Not every device can say what its sound is for.
    await setAudioMode('playback').catch(() => undefined);
    await seekTo(0);
    if (isItsTurn()) play();
  }, [isItsTurn, play, seekTo]);

  const stop = useCallback(() => {
    pause();
    if (isItsTurn()) voicePlaybackChannel.stopAll();
  }, [isItsTurn, pause]);

  useEffect(() => {
    if (isAskedFor) voicePlaybackChannel.play(id);
  }, [isAskedFor, id]);
  useEffect(() => {
    if (!hasTurn) pause();
  }, [hasTurn, pause]);
  useEffect(() => {
    if (isLoaded && isItsTurn()) void start();
  }, [isLoaded, isItsTurn, start]);
  useEffect(() => {
    if (hasTurn && hasFailed) toast.error(i18n.t('加载失败'));
  }, [hasTurn, hasFailed]);
  useFocusEffect(useCallback(() => stop, [stop]));

  return {
    isPlaying,
    isWaiting: hasTurn && !isLoaded && !hasFailed,
    hasFailed,
    stop,
    start() {
      voicePlaybackChannel.play(id);
      if (isLoaded) void start();
    },
  };
}

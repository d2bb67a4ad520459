import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useState, useSyncExternalStore } from 'react';
import { i18n } from '@/core/i18n';
import { setAudioMode, useAudioPlayer, voicePlaybackChannel } from '@/platform/audio';
import { toast } from '@/platform/toast';

const createVoiceId = () => `gift-cabinet-voice-${Math.random().toString(36).slice(2)}`;

/**
 * A recorded voice, which is there only while it has its turn: a phone has room for some forty sounds,
 * and a cabinet for more gifts. It may be asked for from the start.
 */
export function useHeartVoice(url: string, isAskedFor: boolean) {
  const [id] = useState(createVoiceId);
  const isItsTurn = useCallback(() => voicePlaybackChannel.currentInstanceId === id, [id]);
  const hasTurn = useSyncExternalStore(voicePlaybackChannel.subscribe, isItsTurn);
  const { isLoaded, isPlaying, hasFailed, play, seekTo } = useAudioPlayer(
    hasTurn ? url : undefined,
    { downloadFirst: true },
  );

  const stop = useCallback(() => {
    if (isItsTurn()) voicePlaybackChannel.stopAll();
  }, [isItsTurn]);

  useEffect(() => {
    if (isAskedFor) voicePlaybackChannel.play(id);
  }, [isAskedFor, id]);
  useEffect(() => {
    if (!hasTurn) return;
    const begin = () => {
      // It still loads, and begins by itself: browsers let a page make sound only in answer to a press.
      if (isItsTurn()) play();
    };
    // Not every device can say what its sound is for.
    void setAudioMode('playback').then(begin, begin);
  }, [hasTurn, isItsTurn, play]);
  useEffect(() => {
    if (hasTurn && hasFailed) toast.error(i18n.t('加载失败'));
  }, [hasTurn, hasFailed]);
  useFocusEffect(useCallback(() => stop, [stop]));

  return {
    isPlaying: isLoaded && isPlaying,
    isWaiting: hasTurn && !isLoaded && !hasFailed,
    hasFailed,
    stop,
    start() {
      voicePlaybackChannel.play(id);
      // It has come to its end, and has its turn still.
      if (isLoaded) void seekTo(0).then(play);
    },
  };
}

import { useState } from 'react';
import { HeartVoicePill } from './HeartVoicePill';
import { useHeartVoice } from './useHeartVoice';

interface HeartVoiceAudioPlayerProps {
  url: string;
  /** In seconds. */
  duration?: number;
  /** Told of each press that asks for the sound. */
  onPlay: () => void;
}

/** The voice in which a role thanks for a gift. What could not be loaded is tried anew by a press. */
export function HeartVoiceAudioPlayer(props: HeartVoiceAudioPlayerProps) {
  const [attempt, setAttempt] = useState(0);
  return (
    <Player
      key={attempt}
      {...props}
      isAskedFor={attempt > 0}
      onRetry={() => setAttempt(attempt + 1)}
    />
  );
}

interface PlayerProps extends HeartVoiceAudioPlayerProps {
  isAskedFor: boolean;
  onRetry: () => void;
}

function Player({ url, duration, isAskedFor, onPlay, onRetry }: PlayerProps) {
  const { isPlaying, isWaiting, hasFailed, start, stop } = useHeartVoice(url, isAskedFor);
  const play = () => {
    onPlay();
    if (hasFailed) onRetry();
    else start();
  };
  return (
    <HeartVoicePill
      duration={duration}
      isPlaying={isPlaying}
      isWaiting={isWaiting}
      onPress={isPlaying ? stop : play}
    />
  );
}

import { AppState } from 'react-native';
import { createAudioPlayer } from './createAudioPlayer';
import { createObservableState } from './createObservableState';
import { setAudioMode } from './device';
import type { AudioPlayer, ObservableState, PlayerState } from './types';
import { voicePlaybackChannel } from './voicePlaybackChannel';

export interface VoiceClipPlayerState {
  isPlaying: boolean;
  /**
   * Whether the user has pressed play, but the sound is still being generated or loaded. Stays true
   * if the generation fails, so the caller must then show an error instead of a loading indicator.
   */
  isLoading: boolean;
  /**
   * Whether the sound could not be loaded or played. If the user presses play again, the clip tries
   * once more.
   */
  hasFailed: boolean;
}

type ClipPhase = 'idle' | 'loading' | 'playing' | 'failed';

/** The state that `getState` returns in each phase. At most one of its values is true. */
const STATES_BY_PHASE: Record<ClipPhase, VoiceClipPlayerState> = {
  idle: { isPlaying: false, isLoading: false, hasFailed: false },
  loading: { isPlaying: false, isLoading: true, hasFailed: false },
  playing: { isPlaying: true, isLoading: false, hasFailed: false },
  failed: { isPlaying: false, isLoading: false, hasFailed: true },
};

export interface VoiceClipPlayer extends ObservableState<VoiceClipPlayerState> {
  /** Sets the only listener. Returns a function that removes it and stops the clip. */
  subscribe(listener: () => void): () => void;
  /**
   * Pauses the clip if it is playing. Otherwise, plays it from the beginning. Returns whether this
   * call has started the clip.
   */
  toggle(): boolean;
  pause(): void;
}

/**
 * Plays a loaded sound from the beginning, or a sound that is still loading as soon as possible.
 */
async function playFromStart(player: AudioPlayer, isCancelled: () => boolean): Promise<void> {
  // Play the sound even if the audio mode cannot be set.
  await setAudioMode('playback').catch(() => undefined);
  // If the seek fails, play from the current position.
  if (player.getState().isLoaded) await player.seekTo(0).catch(() => undefined);
  // Browsers allow `play` only directly after a press. So do not wait for anything slow above, such
  // as the loading of the sound.
  if (!isCancelled()) player.play();
}

/**
 * Creates a player for a short sound, such as a voice message. Only one clip at a time has a native
 * player, because phones allow only about 40 of them. `uri` is undefined while the sound is still
 * being generated. `useVoiceClipPlayer` creates a new clip when the sound has a URI.
 */
export function createVoiceClipPlayer(
  instanceId: string,
  uri: string | undefined,
): VoiceClipPlayer {
  const clip = createObservableState<{ phase: ClipPhase }>({ phase: 'idle' });
  const isIn = (phase: ClipPhase): boolean => clip.getState().phase === phase;
  /**
   * The native player, from the first press until another clip starts. A paused or ended sound
   * stays loaded.
   */
  let player: AudioPlayer | undefined;

  function releasePlayer(nextPhase: 'idle' | 'failed'): void {
    player?.release();
    player = undefined;
    clip.change({ phase: nextPhase });
  }

  function handlePlayerChange({ isLoaded, isPlaying, hasFailed }: PlayerState): void {
    if (hasFailed) {
      releasePlayer('failed');
    } else if (isLoaded) {
      // If the user has left the app while the sound was loading, do not start the sound.
      const isUnwanted = isIn('loading') && AppState.currentState === 'background';
      if (isUnwanted) releasePlayer('idle');
      else clip.change({ phase: isPlaying ? 'playing' : 'idle' });
    }
  }

  function createPlayer(clipUri: string): AudioPlayer {
    // Download the whole sound, so that it plays immediately the next time.
    const newPlayer = createAudioPlayer(clipUri, { downloadFirst: true });
    newPlayer.subscribe(() => {
      if (newPlayer === player) handlePlayerChange(newPlayer.getState());
    });
    return newPlayer;
  }

  function start(clipUri: string): void {
    // This stops all other clips.
    voicePlaybackChannel.play(instanceId);
    player ??= createPlayer(clipUri);
    const startedPlayer = player;
    clip.change({ phase: startedPlayer.getState().isLoaded ? 'idle' : 'loading' });
    void playFromStart(startedPlayer, () => startedPlayer !== player);
  }

  function pause(): void {
    if (isIn('playing')) player?.pause();
    // The sound may be about to start. Release its player, so that it does not play after this
    // pause.
    else releasePlayer('idle');
  }

  return {
    getState: () => STATES_BY_PHASE[clip.getState().phase],
    pause,
    toggle() {
      if (isIn('playing')) {
        pause();
        return false;
      }
      const isFirstPress = !isIn('loading');
      if (uri) start(uri);
      else clip.change({ phase: 'loading' });
      return !!uri && isFirstPress;
    },
    subscribe(listener) {
      const removeListener = clip.subscribe(listener);
      const leaveChannel = voicePlaybackChannel.subscribe((playingId) => {
        if (playingId !== instanceId) releasePlayer('idle');
      });
      return () => {
        removeListener();
        leaveChannel();
        releasePlayer('idle');
      };
    },
  };
}

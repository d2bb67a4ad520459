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

/**
 * "idle" means that the sound is neither playing nor loading. A loaded sound stays "idle" until its
 * player reports that it plays, because the device may refuse to play it. The next press then tries
 * again.
 */
type ClipPhase = 'idle' | 'loading' | 'playing' | 'failed';

/** The state that `getState` returns in each phase. At most one of its values is true. */
const STATES_BY_PHASE: Record<ClipPhase, VoiceClipPlayerState> = {
  idle: { isPlaying: false, isLoading: false, hasFailed: false },
  loading: { isPlaying: false, isLoading: true, hasFailed: false },
  playing: { isPlaying: true, isLoading: false, hasFailed: false },
  failed: { isPlaying: false, isLoading: false, hasFailed: true },
};

export interface VoiceClipPlayer extends ObservableState<VoiceClipPlayerState> {
  /**
   * Adds a listener, and returns a function that removes it. The clip stops when the last listener
   * is removed.
   */
  subscribe(listener: () => void): () => void;
  /**
   * Pauses the clip if it is playing. Otherwise, plays it from the beginning. Returns whether this
   * call has started the clip.
   */
  toggle(): boolean;
  pause(): void;
}

/**
 * Creates a player for a short sound, such as a voice message. Only one clip at a time has a native
 * player, because phones allow only about 40 of them. `uri` is undefined while the sound is still
 * being generated.
 */
export function createVoiceClipPlayer(
  instanceId: string,
  uri: string | undefined,
): VoiceClipPlayer {
  const clip = createObservableState<{ phase: ClipPhase }>({ phase: 'idle' });
  const isIn = (phase: ClipPhase): boolean => clip.getState().phase === phase;
  let listenerCount = 0;
  let player: AudioPlayer | undefined;
  /** Unsubscribes this clip from `voicePlaybackChannel`. */
  let leaveChannel: (() => void) | undefined;

  function releasePlayer(): void {
    player?.release();
    player = undefined;
  }

  function stop(): void {
    releasePlayer();
    leaveChannel?.();
    leaveChannel = undefined;
    clip.change({ phase: 'idle' });
  }

  function stopWhenOtherClipStarts(): void {
    leaveChannel ??= voicePlaybackChannel.subscribe((playingId) => {
      if (playingId !== instanceId) stop();
    });
  }

  function handlePlayerChange({ isLoaded, isPlaying, hasFailed }: PlayerState): void {
    if (hasFailed) {
      releasePlayer();
      clip.change({ phase: 'failed' });
      return;
    }
    const wasLoading = isIn('loading');
    if (wasLoading && !isLoaded) return;
    // If the user has left the app while the sound was loading, do not start the sound.
    if (wasLoading && AppState.currentState === 'background') {
      stop();
      return;
    }
    clip.change({ phase: isLoaded && isPlaying ? 'playing' : 'idle' });
  }

  function createPlayer(clipUri: string): AudioPlayer {
    // Download the whole sound, so that it plays immediately the next time.
    const newPlayer = createAudioPlayer(clipUri, { downloadFirst: true });
    newPlayer.subscribe(() => {
      if (newPlayer === player) handlePlayerChange(newPlayer.getState());
    });
    return newPlayer;
  }

  function pause(): void {
    if (isIn('playing')) {
      player?.pause();
    } else {
      // Release the player. If the sound is still loading, it would otherwise start to play after
      // this pause.
      stop();
    }
  }

  async function playFromStart(startedPlayer: AudioPlayer): Promise<void> {
    // Play the sound even if the audio mode cannot be set.
    await setAudioMode('playback').catch(() => undefined);
    // If the seek fails, play from the current position.
    if (startedPlayer.getState().isLoaded) await startedPlayer.seekTo(0).catch(() => undefined);
    // Browsers allow `play` only directly after a press. So do not wait for anything slow above,
    // such as the loading of the sound. Skip `play` if another clip has started in the meantime.
    if (startedPlayer === player) startedPlayer.play();
  }

  /**
   * Plays the clip from the beginning as soon as it has loaded. Returns false if the clip was
   * already loading, because an earlier call has then started it.
   */
  function start(clipUri: string): boolean {
    const wasLoading = isIn('loading');
    voicePlaybackChannel.play(instanceId);
    player ??= createPlayer(clipUri);
    clip.change({ phase: player.getState().isLoaded ? 'idle' : 'loading' });
    void playFromStart(player);
    return !wasLoading;
  }

  return {
    getState: () => STATES_BY_PHASE[clip.getState().phase],
    pause,
    toggle() {
      stopWhenOtherClipStarts();
      if (!uri) {
        // The sound is still being generated, so there is nothing to play yet. When the sound has a
        // URI, `useVoiceClipPlayer` creates a new clip.
        clip.change({ phase: 'loading' });
        return false;
      }
      if (!isIn('playing')) return start(uri);
      pause();
      return false;
    },
    subscribe(listener) {
      const removeListener = clip.subscribe(listener);
      listenerCount += 1;
      return () => {
        removeListener();
        listenerCount -= 1;
        if (listenerCount === 0) stop();
      };
    },
  };
}

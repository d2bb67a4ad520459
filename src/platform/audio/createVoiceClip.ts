import { AppState } from 'react-native';
import { createAudioPlayer } from './createAudioPlayer';
import { createObservable } from './createObservable';
import { setAudioMode } from './device';
import type { AudioPlayer, Observable, PlayerState } from './types';
import { voicePlaybackChannel } from './voicePlaybackChannel';

export interface VoiceClipState {
  isPlaying: boolean;
  /** Whether the user has pressed play, but the sound is still being generated or loaded. */
  isLoading: boolean;
  /** Whether the sound could not be loaded or played. Pressing play again retries it. */
  hasFailed: boolean;
}

type ClipStatus = 'idle' | 'loading' | 'playing' | 'failed';

const toClipState = (status: ClipStatus): VoiceClipState => ({
  isPlaying: status === 'playing',
  isLoading: status === 'loading',
  hasFailed: status === 'failed',
});

export interface VoiceClip extends Observable<VoiceClipState> {
  /**
   * Pauses the clip if it is playing. Otherwise, plays it from the beginning. Returns whether this
   * call has started the clip.
   */
  toggle(): boolean;
  pause(): void;
}

/**
 * Creates a short sound, such as a voice message. `uri` is undefined while the sound is still being
 * generated.
 *
 * Only one clip can play at a time, and only that clip has a native player, because phones allow
 * only about 40 players and a chat may show more clips. The player is released when the component
 * that shows the clip unmounts.
 */
export function createVoiceClip(instanceId: string, uri: string | undefined): VoiceClip {
  let status: ClipStatus = 'idle';
  const { change, getState, subscribe } = createObservable(toClipState(status));
  let player: AudioPlayer | undefined;

  function setStatus(newStatus: ClipStatus): void {
    status = newStatus;
    change(toClipState(newStatus));
  }

  function releasePlayer(newStatus: 'idle' | 'failed' = 'idle'): void {
    player?.release();
    player = undefined;
    setStatus(newStatus);
  }

  function handlePlayerChange({ isLoaded, isPlaying, hasFailed }: PlayerState): void {
    if (hasFailed) {
      releasePlayer('failed');
      return;
    }
    const isStillLoading = status === 'loading' && !isLoaded;
    if (isStillLoading) return;
    // If the user has left the app while the sound was loading, do not start the sound.
    if (status === 'loading' && AppState.currentState === 'background') {
      releasePlayer();
      return;
    }
    setStatus(isLoaded && isPlaying ? 'playing' : 'idle');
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
    if (status === 'playing') {
      player?.pause();
    } else {
      // Release the player, because a player that is still loading would start to play later.
      releasePlayer();
    }
  }

  async function playFromStart(startedPlayer: AudioPlayer): Promise<void> {
    // Play the sound even if the audio mode cannot be set.
    await setAudioMode('playback').catch(() => undefined);
    // If the seek fails, play from the current position.
    if (startedPlayer.getState().isLoaded) await startedPlayer.seekTo(0).catch(() => undefined);
    // Play only if no other clip has started in the meantime. Call `play` even if the sound is
    // still loading, because browsers allow sound only directly after a press.
    if (startedPlayer === player) startedPlayer.play();
  }

  /**
   * Plays the clip. Returns false if the user has already pressed play, and the sound is loading.
   */
  function start(clipUri: string): boolean {
    const wasLoading = status === 'loading';
    voicePlaybackChannel.play(instanceId);
    player ??= createPlayer(clipUri);
    setStatus(player.getState().isLoaded ? 'idle' : 'loading');
    void playFromStart(player);
    return !wasLoading;
  }

  return {
    getState,
    pause,
    toggle() {
      if (!uri) {
        // The sound is still being generated, so only show "loading". When the sound has a URI,
        // `useVoiceClip` creates a new clip.
        setStatus('loading');
        return false;
      }
      if (status !== 'playing') return start(uri);
      pause();
      return false;
    },
    /**
     * Adds a listener. Until it is removed, this clip stops when another clip starts. Each clip has
     * only one listener, the component with `useVoiceClip`.
     */
    subscribe(listener) {
      const unsubscribeChannel = voicePlaybackChannel.subscribe((playingId) => {
        if (playingId !== instanceId) releasePlayer();
      });
      const unsubscribe = subscribe(listener);
      return () => {
        unsubscribe();
        unsubscribeChannel();
        releasePlayer();
      };
    },
  };
}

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

const INITIAL_CLIP_STATE: VoiceClipState = { isPlaying: false, isLoading: false, hasFailed: false };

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
 * only about 40 players and a chat may show more clips. The player is released when the last
 * listener unsubscribes.
 */
export function createVoiceClip(instanceId: string, uri: string | undefined): VoiceClip {
  const { change, getState, subscribe } = createObservable(INITIAL_CLIP_STATE);
  let player: AudioPlayer | undefined;

  function releasePlayer({ hasFailed } = { hasFailed: false }): void {
    player?.release();
    player = undefined;
    change({ ...INITIAL_CLIP_STATE, hasFailed });
  }

  function handlePlayerChange({ isLoaded, isPlaying, hasFailed }: PlayerState): void {
    if (hasFailed) {
      releasePlayer({ hasFailed });
      return;
    }
    const { isLoading } = getState();
    // If the user has left the app while the sound was loading, do not start the sound.
    if (isLoaded && isLoading && AppState.currentState === 'background') {
      releasePlayer();
      return;
    }
    change({ isPlaying: isLoaded && isPlaying, isLoading: isLoading && !isLoaded });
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
    if (getState().isPlaying) {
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

  return {
    getState,
    pause,
    toggle() {
      if (!uri) {
        change({ isLoading: true });
        return false;
      }
      voicePlaybackChannel.play(instanceId);
      if (getState().isPlaying) {
        pause();
        return false;
      }
      const wasWaiting = getState().isLoading;
      player ??= createPlayer(uri);
      change({ isLoading: !player.getState().isLoaded, hasFailed: false });
      void playFromStart(player);
      return !wasWaiting;
    },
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

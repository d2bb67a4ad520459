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
  /** Whether the sound could not be loaded or played. The next press tries again. */
  hasFailed: boolean;
}

const INITIAL_STATE: VoiceClipState = { isPlaying: false, isLoading: false, hasFailed: false };

export interface VoiceClip extends Observable<VoiceClipState> {
  /** Pauses, or plays from the beginning. Returns whether this call has started the clip. */
  toggle(): boolean;
  pause(): void;
}

/**
 * A short sound, such as a voice message. Only one clip can play at a time, and only that one has a
 * native player: a chat may show more clips than the 40 or so players that a phone allows. The player
 * is released when the last listener unsubscribes.
 *
 * `uri` is undefined while the sound is still being generated.
 */
export function createVoiceClip(instanceId: string, uri: string | undefined): VoiceClip {
  const { change, getState, subscribe } = createObservable(INITIAL_STATE);
  let player: AudioPlayer | undefined;

  function releasePlayer({ hasFailed } = { hasFailed: false }): void {
    player?.release();
    player = undefined;
    change({ ...INITIAL_STATE, hasFailed });
  }

  function handlePlayerChange({ isLoaded, isPlaying, hasFailed }: PlayerState): void {
    if (hasFailed) {
      releasePlayer({ hasFailed });
      return;
    }
    const { isLoading } = getState();
    // The user has left the app while the sound was loading, so do not start it any more.
    if (isLoaded && isLoading && AppState.currentState === 'background') {
      releasePlayer();
      return;
    }
    change({ isPlaying: isLoaded && isPlaying, isLoading: isLoading && !isLoaded });
  }

  function createPlayer(address: string): AudioPlayer {
    // A downloaded sound plays at once the next time.
    const newPlayer = createAudioPlayer(address, { downloadFirst: true });
    newPlayer.subscribe(() => {
      if (newPlayer === player) handlePlayerChange(newPlayer.getState());
    });
    return newPlayer;
  }

  function pause(): void {
    if (getState().isPlaying) {
      player?.pause();
    } else {
      // A player that still loads would start later.
      releasePlayer();
    }
  }

  async function playFromStart(startedPlayer: AudioPlayer): Promise<void> {
    // Play even if the device refuses the audio mode.
    await setAudioMode('playback').catch(() => undefined);
    // If the seek fails, play from the current position.
    if (startedPlayer.getState().isLoaded) await startedPlayer.seekTo(0).catch(() => undefined);
    // Another clip may have started meanwhile. Call `play` even while the sound loads: browsers allow
    // sound only in response to a press, not to the end of loading.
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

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
  /**
   * Whether the sound could not be loaded or played. If the user presses play again, the clip tries
   * once more.
   */
  hasFailed: boolean;
}

/** All states of a clip. At most one of the values is true. */
const CLIP_STATES = {
  idle: { isPlaying: false, isLoading: false, hasFailed: false },
  loading: { isPlaying: false, isLoading: true, hasFailed: false },
  playing: { isPlaying: true, isLoading: false, hasFailed: false },
  failed: { isPlaying: false, isLoading: false, hasFailed: true },
} satisfies Record<string, VoiceClipState>;

export interface VoiceClip extends Observable<VoiceClipState> {
  /**
   * Connects the clip to the component that shows it. From then on, the clip stops when another
   * clip starts. The returned function stops the clip and releases its player, so a clip must not
   * have a second listener.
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
 * Creates a short sound, such as a voice message. `uri` is undefined while the sound is still being
 * generated.
 *
 * Only one clip can play at a time, and only that clip has a native player, because phones allow
 * only about 40 players and a chat may show more clips. The player is released when the component
 * that shows the clip unmounts.
 */
export function createVoiceClip(instanceId: string, uri: string | undefined): VoiceClip {
  const { change, getState, subscribe } = createObservable<VoiceClipState>(CLIP_STATES.idle);
  let player: AudioPlayer | undefined;

  function releasePlayer(): void {
    player?.release();
    player = undefined;
  }

  function stop(): void {
    releasePlayer();
    change(CLIP_STATES.idle);
  }

  function handlePlayerChange({ isLoaded, isPlaying, hasFailed }: PlayerState): void {
    if (hasFailed) {
      releasePlayer();
      change(CLIP_STATES.failed);
      return;
    }
    const wasLoading = getState().isLoading;
    if (wasLoading && !isLoaded) return;
    // If the user has left the app while the sound was loading, do not start the sound.
    if (wasLoading && AppState.currentState === 'background') {
      stop();
      return;
    }
    change(isLoaded && isPlaying ? CLIP_STATES.playing : CLIP_STATES.idle);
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
      stop();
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
    const wasLoading = getState().isLoading;
    voicePlaybackChannel.play(instanceId);
    player ??= createPlayer(clipUri);
    change(player.getState().isLoaded ? CLIP_STATES.idle : CLIP_STATES.loading);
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
        change(CLIP_STATES.loading);
        return false;
      }
      if (!getState().isPlaying) return start(uri);
      pause();
      return false;
    },
    subscribe(listener) {
      const leaveChannel = voicePlaybackChannel.subscribe((playingId) => {
        if (playingId !== instanceId) stop();
      });
      const removeListener = subscribe(listener);
      return () => {
        removeListener();
        leaveChannel();
        stop();
      };
    },
  };
}

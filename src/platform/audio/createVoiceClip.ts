import { AppState } from 'react-native';
import { createAudioPlayer } from './createAudioPlayer';
import { createObservable } from './createObservable';
import { setAudioMode } from './device';
import type { AudioPlayer, Observable } from './types';
import { voicePlaybackChannel } from './voicePlaybackChannel';

export interface VoiceClipState {
  isPlaying: boolean;
  /** It was asked for and plays as soon as it can. */
  isWaiting: boolean;
  /** It could not be loaded or played. The next press tries anew. */
  hasFailed: boolean;
}

const AT_REST: VoiceClipState = { isPlaying: false, isWaiting: false, hasFailed: false };

export interface VoiceClip extends Observable<VoiceClipState> {
  /** Pauses, or plays from the beginning; true when it does the latter. */
  toggle(): boolean;
  pause(): void;
}

/**
 * A short sound that is silent while another one plays. It is loaded only while it has its turn: a
 * phone has room for some forty sounds, and a list for more. It lives as long as somebody watches it.
 */
export function createVoiceClip(instanceId: string, uri: string | undefined): VoiceClip {
  const { change, getState, subscribe } = createObservable(AT_REST);
  let player: AudioPlayer | undefined;

  function end(hasFailed = false): void {
    player?.release();
    player = undefined;
    change({ ...AT_REST, hasFailed });
  }

  function follow(own: AudioPlayer): void {
    const { isLoaded, isPlaying, hasFailed } = own.getState();
    if (hasFailed) return end(true);
    // It would begin to speak in the middle of another app.
    if (isLoaded && getState().isWaiting && AppState.currentState === 'background') return end();
    change({ isPlaying: isLoaded && isPlaying, isWaiting: getState().isWaiting && !isLoaded });
  }

  function load(address: string): AudioPlayer {
    // What is on the device is there at once when its turn comes again.
    const own = createAudioPlayer(address, { downloadFirst: true });
    own.subscribe(() => own === player && follow(own));
    return own;
  }

  function pause(): void {
    if (getState().isPlaying) player?.pause();
    // Otherwise it would begin later.
    else end();
  }

  async function start(own: AudioPlayer): Promise<void> {
    // Not every device can say what its sound is for.
    await setAudioMode('playback').catch(() => undefined);
    if (own.getState().isLoaded) await own.seekTo(0);
    // It may have lost its turn meanwhile. A player that still loads begins by itself: browsers let a
    // page make sound only in answer to a press, not to the end of loading.
    if (own === player) own.play();
  }

  return {
    getState,
    pause,
    toggle() {
      if (!uri) {
        change({ isWaiting: true });
        return false;
      }
      voicePlaybackChannel.play(instanceId);
      if (getState().isPlaying) {
        pause();
        return false;
      }
      const wasWaiting = getState().isWaiting;
      player ??= load(uri);
      change({ isWaiting: !player.getState().isLoaded, hasFailed: false });
      void start(player);
      return !wasWaiting;
    },
    subscribe(listener) {
      const leave = voicePlaybackChannel.subscribe((current) => {
        if (current !== instanceId) end();
      });
      const unsubscribe = subscribe(listener);
      return () => {
        unsubscribe();
        leave();
        end();
      };
    },
  };
}

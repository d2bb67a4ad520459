import { createAudioPlayer } from './createAudioPlayer';
import { createObservable } from './createObservable';
import { setAudioMode } from './device';
import type { AudioPlayer, Observable } from './types';
import { voicePlaybackChannel } from './voicePlaybackChannel';

export interface VoiceClipState {
  isPlaying: boolean;
  /** It was asked for and plays as soon as it can. */
  isWaiting: boolean;
  /** In seconds. */
  position: number;
}

const AT_REST: VoiceClipState = { isPlaying: false, isWaiting: false, position: 0 };

export interface VoiceClip extends Observable<VoiceClipState> {
  /** Pauses, or plays from the beginning; true when it does the latter. */
  toggle(): boolean;
  pause(): void;
}

/**
 * A short sound that is silent while another one plays. Nothing is loaded before the first press,
 * as lists hold many of them. It lives as long as somebody watches it.
 */
export function createVoiceClip(instanceId: string, uri: string | undefined): VoiceClip {
  const { change, getState, subscribe } = createObservable(AT_REST);
  let player: AudioPlayer | undefined;

  function release(): void {
    player?.release();
    player = undefined;
  }

  function follow(own: AudioPlayer): void {
    const { isLoaded, isPlaying, hasFailed, position } = own.getState();
    change({
      isPlaying: isLoaded && isPlaying,
      isWaiting: getState().isWaiting && !isLoaded && !hasFailed,
      position,
    });
    // The next press tries anew.
    if (hasFailed) release();
  }

  function load(address: string): AudioPlayer {
    const own = createAudioPlayer(address);
    own.subscribe(() => own === player && follow(own));
    return own;
  }

  function pause(): void {
    change({ isWaiting: false });
    player?.pause();
  }

  async function start(own: AudioPlayer): Promise<void> {
    // Not every device can say what its sound is for.
    await setAudioMode('playback').catch(() => undefined);
    if (own.getState().isLoaded) await own.seekTo(0);
    // Another one may have been asked for meanwhile. A player that still loads begins by itself:
    // browsers let a page make sound only in answer to a press, not to the end of loading.
    if (own === player && voicePlaybackChannel.currentInstanceId === instanceId) own.play();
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
      change({ isWaiting: !player.getState().isLoaded });
      void start(player);
      return !wasWaiting;
    },
    subscribe(listener) {
      const leave = voicePlaybackChannel.subscribe((current) => {
        if (current !== instanceId) pause();
      });
      const unsubscribe = subscribe(listener);
      return () => {
        unsubscribe();
        leave();
        release();
        change(AT_REST);
      };
    },
  };
}

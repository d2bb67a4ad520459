type PlayingClipListener = (playingId: string | null) => void;

const listeners = new Set<PlayingClipListener>();
let currentInstanceId: string | null = null;

function setPlayingClipId(clipId: string | null): void {
  currentInstanceId = clipId;
  listeners.forEach((listener) => listener(clipId));
}

/**
 * Ensures that only one voice clip plays at a time. A clip calls `play` when it starts. All other
 * clips get its id through their listener, and stop.
 */
export const voicePlaybackChannel = {
  /** The id of the clip that started last, or null after `stopAll`. */
  get currentInstanceId() {
    return currentInstanceId;
  },
  play: (clipId: string): void => setPlayingClipId(clipId),
  /** Stops all clips. Call it before a recording or a call. */
  stopAll: (): void => setPlayingClipId(null),
  subscribe(listener: PlayingClipListener): () => void {
    listeners.add(listener);
    return () => {
      listeners.delete(listener);
    };
  },
};

type Listener = (instanceId: string | null) => void;

const listeners = new Set<Listener>();
let currentInstanceId: string | null = null;

function announce(instanceId: string | null): void {
  currentInstanceId = instanceId;
  listeners.forEach((listen) => listen(instanceId));
}

/** Lets one clip play at a time: whoever starts one says so, and all others pause. */
export const voicePlaybackChannel = {
  /** Who has spoken up last; null after `stopAll`. */
  get currentInstanceId() {
    return currentInstanceId;
  },
  play: (instanceId: string): void => announce(instanceId),
  /** Silences every clip, for a recording or a call. */
  stopAll: (): void => announce(null),
  subscribe(listener: Listener): () => void {
    listeners.add(listener);
    return () => {
      listeners.delete(listener);
    };
  },
};

import { createAudioPlayer } from 'expo-audio';
import type { SoundOutput } from './deviceTypes';
import { nativeCallSound } from './nativeCallSound';

/** Milliseconds between two looks at whether a sound goes on. */
const LOOK_EVERY = 1000;
/** Looks without any progress after which a sound counts as one that cannot be played. */
const PATIENCE = 10;

export function createSoundOutput(): SoundOutput {
  let volume = 1;
  return {
    load(url) {
      // Between two sentences the microphone needs the sound to stay on.
      const player = createAudioPlayer(url, { updateInterval: 250, keepAudioSessionActive: true });
      let looks: ReturnType<typeof setInterval> | undefined;
      let isLetGo = false;
      let hasBegun = false;
      nativeCallSound?.soundAsCall?.(player).catch(() => undefined);
      const start = () => {
        // From here on Android silences other apps, until a sound has been heard. It would also let the
        // role speak into a phone call.
        if (isLetGo || !player.isLoaded || nativeCallSound?.isPhoneInCall?.()) return;
        hasBegun = true;
        try {
          player.play();
        } catch {
          // An iPhone refuses during a phone call; the next look tries again.
        }
      };
      return {
        play: () =>
          new Promise<void>((resolve, reject) => {
            let position = -1;
            let looksAtRest = 0;
            player.addListener('playbackStatusUpdate', (status) => {
              const { isLoaded, currentTime, didJustFinish, error } = status;
              if (error) reject(new Error(error));
              if (isLoaded && !hasBegun) start();
              if (didJustFinish) resolve();
              if (currentTime !== position) looksAtRest = 0;
              position = currentTime;
            });
            looks = setInterval(() => {
              looksAtRest += 1;
              if (looksAtRest >= PATIENCE) reject(new Error('The sound does not play'));
              // An alarm pauses it, and so does a microphone that is opened anew.
              else if (!player.playing) start();
            }, LOOK_EVERY);
            player.volume = volume;
            start();
          }),
        stop() {
          if (isLetGo) return;
          isLetGo = true;
          clearInterval(looks);
          player.pause();
          // This only takes it off the library's list of players.
          player.remove();
          player.release();
        },
      };
    },
    setVolume(wanted) {
      volume = Math.min(1, wanted / 100);
    },
    getVolume: () => undefined,
    close: () => undefined,
  };
}

import { createAudioPlayer } from 'expo-audio';
import type { SoundOutput } from './deviceTypes';

/** Milliseconds without any progress after which a sound counts as one that cannot be played. */
const PATIENCE = 10_000;

export function createSoundOutput(): SoundOutput {
  let volume = 1;
  return {
    load(url) {
      // Between two sentences the microphone needs the sound to stay on.
      const player = createAudioPlayer(url, { updateInterval: 250, keepAudioSessionActive: true });
      let hasStopped = false;
      const stop = () => {
        if (hasStopped) return;
        hasStopped = true;
        player.pause();
        player.remove();
      };
      return {
        play: () =>
          new Promise<void>((resolve, reject) => {
            let timer: ReturnType<typeof setTimeout>;
            let position = -1;
            const settle = (error?: Error) => {
              clearTimeout(timer);
              stop();
              if (error) reject(error);
              else resolve();
            };
            const wait = () => {
              clearTimeout(timer);
              timer = setTimeout(() => settle(new Error('The sound does not play')), PATIENCE);
            };
            player.addListener('playbackStatusUpdate', ({ currentTime, didJustFinish, error }) => {
              if (error) return settle(new Error(error));
              if (didJustFinish) return settle();
              if (currentTime === position) return;
              position = currentTime;
              wait();
            });
            wait();
            player.volume = volume;
            player.play();
          }),
        stop,
      };
    },
    setVolume(wanted) {
      volume = Math.min(1, wanted / 100);
    },
    getVolume: () => undefined,
    close: () => undefined,
  };
}

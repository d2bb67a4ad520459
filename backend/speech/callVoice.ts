import { babble } from './babble';
import { espeak } from './espeak';
import { createSpeaker } from './speechServer';
import type { Speech } from './speechServer';
import { completeWave } from './wave';

/** Gives a sound in any case: on the telephone, nothing said is worse than a poor voice. */
export type SpeakInCall = (speech: Speech, language: string) => Promise<Buffer>;

/**
 * The server that the settings name, else a program of this machine. Only where neither can say the
 * words does the voice go without them.
 */
export function createCallVoice(
  settings: NodeJS.ProcessEnv,
  log: (line: string) => void,
): SpeakInCall {
  const ways = [...(settings.TTS_URL ? [createSpeaker(settings)] : []), espeak];
  return async (speech, language) => {
    for (const speak of ways) {
      try {
        const sound = await speak(speech, language);
        if (sound) return completeWave(sound);
      } catch (error) {
        log(`A role could not speak: ${(error as Error).message}`);
      }
    }
    return babble(speech.text, speech.voice);
  };
}

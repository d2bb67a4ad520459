import { babble } from './babble';
import { espeak } from './espeak';
import { createSpeaker } from './speechServer';
import type { Speech } from './speechServer';
import { completeWave } from './wave';

/** Always resolves to a sound: in a call, a poor voice is better than silence. */
export type SpeakInCall = (speech: Speech, language: string) => Promise<Buffer>;

/**
 * Uses the speech server from the settings, or else a local program. If both fail, the role babbles
 * without words.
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

import { createPlaceholderSpeech } from './createPlaceholderSpeech';
import { runEspeak } from './runEspeak';
import { createSpeechSynthesizer } from './speechSynthesis';
import type { SpeechRequest } from './speechSynthesis';
import { fixSizesInWavHeader } from './wavFile';

/**
 * Synthesizes speech for a call. Always resolves to a sound, because in a call a poor voice is
 * better than silence.
 */
export type CallSpeechSynthesizer = (speech: SpeechRequest, language: string) => Promise<Buffer>;

/**
 * Returns a function that converts text to speech with the server at `settings.TTS_URL`, or else
 * with a local program. If neither works, the function creates speech-like sounds without words.
 */
export function createCallSpeechSynthesizer(
  settings: NodeJS.ProcessEnv,
  log: (line: string) => void,
): CallSpeechSynthesizer {
  const synthesizers = [
    ...(settings.TTS_URL ? [createSpeechSynthesizer(settings)] : []),
    runEspeak,
  ];
  return async (speech, language) => {
    for (const speak of synthesizers) {
      try {
        const sound = await speak(speech, language);
        if (sound) return fixSizesInWavHeader(sound);
      } catch (error) {
        log(`A role could not speak: ${(error as Error).message}`);
      }
    }
    return createPlaceholderSpeech(speech.text, speech.voice);
  };
}

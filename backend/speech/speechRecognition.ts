import { z } from 'zod';
import type { CallSpeechRecognition } from './CallSpeechRecognition';
import { startEnglishRecognition } from './englishRecognition';
import { createWavFile } from './wavFile';

/**
 * Resolves to the text of a recording with one channel and 16,000 samples per second. The text is
 * empty if nothing was said, and undefined if the speech is not intelligible.
 */
type RecordingTranscriber = (wave: Buffer, language: string) => Promise<string | undefined>;

/**
 * Converts speech to text. A recognizer is either a function for complete recordings, or an object
 * that listens while the user is speaking.
 */
export type SpeechRecognizer =
  RecordingTranscriber | { start(language: string): CallSpeechRecognition };

const SAMPLE_RATE = 16_000;
const RECOGNITION_TIMEOUT_MS = 30_000;

/**
 * Begins speech recognition for a call. If the recognizer needs complete recordings, it gets a
 * recording each time the user pauses, but never two at the same time.
 */
export function startCallSpeechRecognition(
  recognizer: SpeechRecognizer,
  language: string,
): CallSpeechRecognition {
  if ('start' in recognizer) return recognizer.start(language);
  let previous: Promise<unknown> = Promise.resolve();
  return {
    createUtteranceRecognizer() {
      const chunks: Buffer[] = [];
      return {
        add: (samples) => void chunks.push(samples),
        recognize(signal) {
          const wave = createWavFile(Buffer.concat(chunks), SAMPLE_RATE);
          const text = previous.then(() => (signal.aborted ? '' : recognizer(wave, language)));
          previous = text.catch(() => {});
          return text;
        },
        end() {},
      };
    },
    close() {},
  };
}

/**
 * Treats all speech as unintelligible. Used for all languages except English if the settings
 * contain no speech recognition server.
 */
const noOpRecognition: CallSpeechRecognition = {
  createUtteranceRecognizer: () => ({ add() {}, recognize: async () => undefined, end() {} }),
  close() {},
};

/** Uses the server from the settings, or else a local program that only knows English. */
export function createSpeechRecognizer(settings: NodeJS.ProcessEnv): SpeechRecognizer {
  const { STT_URL: url, STT_KEY: key, STT_MODEL: model } = settings;
  if (!url) {
    return {
      start: (language) => (language === 'en' ? startEnglishRecognition() : noOpRecognition),
    };
  }
  return async (wave, language) => {
    const form = new FormData();
    form.append('file', new Blob([new Uint8Array(wave)], { type: 'audio/wav' }), 'speech.wav');
    form.append('language', language);
    if (model) form.append('model', model);
    const response = await fetch(`${url.replace(/\/$/, '')}/audio/transcriptions`, {
      method: 'POST',
      headers: key ? { authorization: `Bearer ${key}` } : {},
      body: form,
      signal: AbortSignal.timeout(RECOGNITION_TIMEOUT_MS),
    });
    if (!response.ok) {
      throw new Error(`The speech recognition server returned the status ${response.status}.`);
    }
    const { text } = z.object({ text: z.string() }).parse(await response.json());
    return text.trim();
  };
}

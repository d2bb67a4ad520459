import { PassThrough } from 'node:stream';
import type { CallSpeechRecognition } from './CallSpeechRecognition';
import { EnglishRecognizer } from './EnglishRecognizer';

/**
 * The amount of audio that the speech program needs to adapt to the user's voice: 1.5 seconds of
 * 16-bit samples at 16 kHz.
 */
const MIN_AUDIO_BYTES_TO_ADAPT_TO_SPEAKER = 48_000;

/** Recognizes English speech. Divides the audio into sections, each of which ends at a pause. */
export function startEnglishRecognition(programName?: string): CallSpeechRecognition {
  let recognizer = new EnglishRecognizer(programName);
  /**
   * The audio from the beginning of the call, until there is enough of it to adapt to the user's
   * voice. This audio is then recognized a second time, and the variable becomes undefined.
   */
  let adaptationAudio: Buffer | undefined = Buffer.alloc(0);

  return {
    createUtteranceRecognizer() {
      const texts: Promise<string | undefined>[] = [];
      let section: PassThrough | undefined;

      function write(samples: Buffer): void {
        if (!section) {
          if (recognizer.isClosed) recognizer = new EnglishRecognizer(programName);
          section = new PassThrough();
          texts.push(recognizer.recognize(section));
        }
        section.write(samples);
      }
      function endSection(): void {
        section?.end();
        section = undefined;
      }
      function recognizeAgain(audio: Buffer): void {
        endSection();
        texts.pop();
        adaptationAudio = undefined;
        write(audio);
      }
      function end(): void {
        if (section && adaptationAudio) recognizeAgain(adaptationAudio);
        endSection();
      }

      return {
        add(samples) {
          write(samples);
          if (!adaptationAudio) return;
          adaptationAudio = Buffer.concat([adaptationAudio, samples]);
          if (adaptationAudio.length >= MIN_AUDIO_BYTES_TO_ADAPT_TO_SPEAKER)
            recognizeAgain(adaptationAudio);
        },
        async recognize() {
          end();
          const sectionTexts = await Promise.all(texts);
          const isIntelligible = !sectionTexts.includes(undefined);
          return isIntelligible ? sectionTexts.join(' ').trim() : undefined;
        },
        end,
      };
    },
    close: () => recognizer.close(),
  };
}

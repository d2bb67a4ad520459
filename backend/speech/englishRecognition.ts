import { PassThrough } from 'node:stream';
import type { CallRecognition } from './CallRecognition';
import { EnglishRecogniser } from './EnglishRecogniser';

/**
 * Amount of audio after which the program has adapted to the user's voice: 1.5 seconds, in bytes.
 */
const ADAPTATION_BYTES = 48_000;

/** Recognises English speech. Divides the audio into sections, each of which ends at a pause. */
export function startEnglishRecognition(programName?: string): CallRecognition {
  let recogniser = new EnglishRecogniser(programName);
  /**
   * The audio since the beginning of the call. The program recognises this audio a second time,
   * after it has adapted to the user's voice. Undefined after that.
   */
  let adaptationAudio: Buffer | undefined = Buffer.alloc(0);

  return {
    createInput() {
      const texts: Promise<string | undefined>[] = [];
      let section: PassThrough | undefined;

      function write(samples: Buffer): void {
        if (!section) {
          if (recogniser.isClosed) recogniser = new EnglishRecogniser(programName);
          section = new PassThrough();
          texts.push(recogniser.recognise(section));
        }
        section.write(samples);
      }
      function endSection(): void {
        section?.end();
        section = undefined;
      }
      function recogniseAgain(audio: Buffer): void {
        endSection();
        texts.pop();
        adaptationAudio = undefined;
        write(audio);
      }
      function end(): void {
        if (section && adaptationAudio) recogniseAgain(adaptationAudio);
        endSection();
      }

      return {
        add(samples) {
          write(samples);
          if (!adaptationAudio) return;
          adaptationAudio = Buffer.concat([adaptationAudio, samples]);
          if (adaptationAudio.length >= ADAPTATION_BYTES) recogniseAgain(adaptationAudio);
        },
        async recognise() {
          end();
          const sectionTexts = await Promise.all(texts);
          const isIntelligible = !sectionTexts.includes(undefined);
          return isIntelligible ? sectionTexts.join(' ').trim() : undefined;
        },
        end,
      };
    },
    close: () => recogniser.close(),
  };
}

import { PassThrough } from 'node:stream';
import type { CallHearing } from './CallHearing';
import { EnglishHearing } from './EnglishHearing';

/** Bytes of a second and a half: by then the program knows what a voice sounds like. */
const sampleSize = 48_000;

/** Hears what a user says in English piece by piece, from one pause to the next. */
export function openEnglish(programName?: string): CallHearing {
  let program = new EnglishHearing(programName);
  /** The first words, which are heard anew once the program has learnt the voice by them. */
  let first: Buffer | undefined = Buffer.alloc(0);

  return {
    listen() {
      const heard: Promise<string | undefined>[] = [];
      let piece: PassThrough | undefined;

      function write(samples: Buffer): void {
        if (!piece) {
          if (program.isOver) program = new EnglishHearing(programName);
          piece = new PassThrough();
          heard.push(program.hear(piece));
        }
        piece.write(samples);
      }
      function close(): void {
        piece?.end();
        piece = undefined;
      }
      function hearAnew(sound: Buffer): void {
        close();
        heard.pop();
        first = undefined;
        write(sound);
      }
      function end(): void {
        if (piece && first) hearAnew(first);
        close();
      }

      return {
        take(samples) {
          write(samples);
          first &&= Buffer.concat([first, samples]);
          if (first && first.length >= sampleSize) hearAnew(first);
        },
        async understand() {
          end();
          const words = await Promise.all(heard);
          return words.includes(undefined) ? undefined : words.join(' ').trim();
        },
        end,
      };
    },
    close: () => program.close(),
  };
}

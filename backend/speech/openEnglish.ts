import { PassThrough } from 'node:stream';
import type { CallHearing } from './CallHearing';
import { EnglishHearing } from './EnglishHearing';

/** Hears what a user says in English piece by piece, from one pause to the next. */
export function openEnglish(): CallHearing {
  let program = new EnglishHearing();
  return {
    listen() {
      const heard: Promise<string | undefined>[] = [];
      let piece: PassThrough | undefined;
      const end = () => {
        piece?.end();
        piece = undefined;
      };
      return {
        take(samples) {
          if (!piece) {
            if (program.isOver) program = new EnglishHearing();
            piece = new PassThrough();
            heard.push(program.hear(piece));
          }
          piece.write(samples);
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

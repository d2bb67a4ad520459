import { z } from 'zod';
import type { CallHearing } from './CallHearing';
import { openEnglish } from './openEnglish';
import { wrapSamples } from './wave';

/**
 * Gives the words of a recording: one channel, 16,000 samples a second. None is an empty text;
 * nothing says that they cannot be understood.
 */
type HearRecording = (wave: Buffer, language: string) => Promise<string | undefined>;

/** Some hear recordings, and some while the user still speaks. */
export type Hear = HearRecording | { open(language: string): CallHearing };

const rate = 16_000;
const longestAnswerMs = 30_000;

/** For a call. What knows only recordings gets one in each pause, and one at a time. */
export function openHearing(hear: Hear, language: string): CallHearing {
  if ('open' in hear) return hear.open(language);
  let last: Promise<unknown> = Promise.resolve();
  return {
    listen() {
      const sound: Buffer[] = [];
      return {
        take: (samples) => void sound.push(samples),
        understand(signal) {
          const wave = wrapSamples(Buffer.concat(sound), rate);
          const words = last.then(() => (signal.aborted ? '' : hear(wave, language)));
          last = words.catch(() => {});
          return words;
        },
        end() {},
      };
    },
    close() {},
  };
}

const deaf: CallHearing = {
  listen: () => ({ take() {}, understand: async () => undefined, end() {} }),
  close() {},
};

/** The server that the settings name, or else a program of this machine, which knows only English. */
export function createHearing({
  STT_URL: url,
  STT_KEY: key,
  STT_MODEL: model,
}: NodeJS.ProcessEnv): Hear {
  if (!url) return { open: (language) => (language === 'en' ? openEnglish() : deaf) };
  return async (wave, language) => {
    const form = new FormData();
    form.append('file', new Blob([new Uint8Array(wave)], { type: 'audio/wav' }), 'speech.wav');
    form.append('language', language);
    if (model) form.append('model', model);
    const response = await fetch(`${url.replace(/\/$/, '')}/audio/transcriptions`, {
      method: 'POST',
      headers: key ? { authorization: `Bearer ${key}` } : {},
      body: form,
      signal: AbortSignal.timeout(longestAnswerMs),
    });
    if (!response.ok) throw new Error(`The hearing server answered ${response.status}.`);
    return z
      .object({ text: z.string() })
      .parse(await response.json())
      .text.trim();
  };
}

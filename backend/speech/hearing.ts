import { z } from 'zod';
import { EnglishHearing } from './EnglishHearing';

/**
 * Gives the words of a recording: one channel, 16,000 samples a second. None is an empty text;
 * nothing says that they cannot be understood.
 */
type HearWave = (wave: Buffer) => Promise<string | undefined>;

/** What hears one user for as long as a call lasts, one recording at a time. */
export interface CallHearing {
  hear: HearWave;
  close(): void;
}

export interface Hear {
  (wave: Buffer, language: string): ReturnType<HearWave>;
  /** For a whole call, where it takes a while to get ready. */
  open?(language: string): CallHearing;
}

const longestAnswerMs = 30_000;

/** A program of this machine, which knows no other language. */
function openEnglish(): CallHearing {
  let hearing = new EnglishHearing();
  return {
    hear(wave) {
      if (hearing.isOver) hearing = new EnglishHearing();
      return hearing.hear(wave);
    },
    close: () => hearing.close(),
  };
}

const deaf: CallHearing = { hear: async () => undefined, close() {} };

function createOwnHearing(): Hear {
  const openHearing = (language: string) => (language === 'en' ? openEnglish() : deaf);
  const hearOnce = async (wave: Buffer, language: string) => {
    const { hear, close } = openHearing(language);
    return hear(wave).finally(close);
  };
  return Object.assign(hearOnce, { open: openHearing });
}

/** The server that the settings name, or else a program of this machine. */
export function createHearing({
  STT_URL: url,
  STT_KEY: key,
  STT_MODEL: model,
}: NodeJS.ProcessEnv): Hear {
  if (!url) return createOwnHearing();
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

import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { z } from 'zod';
import { runProgram } from './runProgram';

/**
 * Gives the words of a recording: one channel, 16,000 samples a second. None is an empty text;
 * nothing says that they cannot be understood.
 */
export type Hear = (wave: Buffer, language: string) => Promise<string | undefined>;

const longestAnswerMs = 30_000;

/**
 * With a program of this machine, which knows no other language. It hears better when it is given
 * the whole sentence at once, and then reads and writes nothing but files.
 */
async function hearEnglish(wave: Buffer, language: string): Promise<string | undefined> {
  if (language !== 'en') return undefined;
  const folder = await mkdtemp(join(tmpdir(), 'ombrin-hearing-'));
  const [names, words] = [join(folder, 'names'), join(folder, 'words')];
  try {
    await writeFile(join(folder, 'speech.wav'), wave);
    await writeFile(names, 'speech');
    const sounds = ['-adcin', 'yes', '-adchdr', '44', '-cepdir', folder, '-cepext', '.wav'];
    const files = ['-ctl', names, '-hyp', words, '-logfn', '/dev/null'];
    const answer = await runProgram('pocketsphinx_batch', [...sounds, ...files]);
    // The name and a score follow the words.
    return answer && (await readFile(words, 'utf8')).replace(/\(speech .*/, '').trim();
  } finally {
    await rm(folder, { recursive: true });
  }
}

/** The server that the settings name, or else a program of this machine. */
export function createHearing({
  STT_URL: url,
  STT_KEY: key,
  STT_MODEL: model,
}: NodeJS.ProcessEnv): Hear {
  if (!url) return hearEnglish;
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

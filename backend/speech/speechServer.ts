import { createHash } from 'node:crypto';
import { babble } from './babble';
import { isWave } from './wave';

export interface Speech {
  text: string;
  voice: string;
  model?: string;
}

/** Gives a sound file; fails when the words cannot be said. */
export type Speak = (speech: Speech) => Promise<Buffer>;

/** The app does not wait longer. */
const longestAnswerMs = 30_000;

/** A server has voices of its own, which the app's voices share out among them. */
export function chooseVoice(voice: string, names: string[]): string {
  const [place = 0] = createHash('sha256').update(voice).digest();
  return names[place % names.length] ?? voice;
}

/** The server that the settings name, or else a voice without words. */
export function createSpeaker({
  TTS_URL: url,
  TTS_KEY: key,
  TTS_MODEL: ownModel,
  TTS_VOICES: voices,
}: NodeJS.ProcessEnv): Speak {
  if (!url) return async ({ text, voice }) => babble(text, voice);
  const names = voices?.split(',').map((name) => name.trim()) ?? [];
  return async ({ text, voice, model }) => {
    const response = await fetch(`${url.replace(/\/$/, '')}/audio/speech`, {
      method: 'POST',
      headers: {
        'content-type': 'application/json',
        ...(key && { authorization: `Bearer ${key}` }),
      },
      body: JSON.stringify({
        model: ownModel ?? model,
        input: text,
        voice: chooseVoice(voice, names),
        response_format: 'wav',
      }),
      signal: AbortSignal.timeout(longestAnswerMs),
    });
    if (!response.ok) throw new Error(`The speech server answered ${response.status}.`);
    const sound = Buffer.from(await response.arrayBuffer());
    if (!isWave(sound)) throw new Error('The speech server sent another format.');
    return sound;
  };
}

import { createHash } from 'node:crypto';
import { createPlaceholderSpeech } from './createPlaceholderSpeech';
import { isWavFile } from './wavFile';

export interface SpeechRequest {
  text: string;
  voice: string;
  model?: string;
}

/** Resolves to a sound file. Rejects if the text cannot be spoken. */
export type SpeechSynthesizer = (speech: SpeechRequest) => Promise<Buffer>;

const SYNTHESIS_TIMEOUT_MS = 30_000;

/**
 * Chooses one of the available voices (`names`) for one of the app's voices (`voice`). The same
 * voice of the app always gets the same available voice. Returns `voice` unchanged if `names` is
 * empty.
 */
export function chooseServerVoice(voice: string, names: string[]): string {
  const [place = 0] = createHash('sha256').update(voice).digest();
  return names[place % names.length] ?? voice;
}

/**
 * Returns a function that converts text to speech with the server at `TTS_URL`. Without this
 * setting, the function creates speech-like sounds without words.
 */
export function createSpeechSynthesizer({
  TTS_URL: url,
  TTS_KEY: key,
  TTS_MODEL: configuredModel,
  TTS_VOICES: voices,
}: NodeJS.ProcessEnv): SpeechSynthesizer {
  if (!url) return async ({ text, voice }) => createPlaceholderSpeech(text, voice);
  const voiceNames = voices?.split(',').map((name) => name.trim()) ?? [];
  const headers: Record<string, string> = { 'content-type': 'application/json' };
  if (key) headers.authorization = `Bearer ${key}`;
  return async ({ text, voice, model }) => {
    const response = await fetch(`${url.replace(/\/$/, '')}/audio/speech`, {
      method: 'POST',
      headers,
      body: JSON.stringify({
        model: configuredModel ?? model,
        input: text,
        voice: chooseServerVoice(voice, voiceNames),
        response_format: 'wav',
      }),
      signal: AbortSignal.timeout(SYNTHESIS_TIMEOUT_MS),
    });
    if (!response.ok) throw new Error(`The speech server returned the status ${response.status}.`);
    const sound = Buffer.from(await response.arrayBuffer());
    if (!isWavFile(sound)) throw new Error('The speech server sent another format.');
    return sound;
  };
}

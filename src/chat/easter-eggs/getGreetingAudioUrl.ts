import { getAiAudioAsync } from '@/ai/jobs/audioJobs';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import type { EasterEggConfig } from './easterEggs';
import { getEasterEggAudioUrl, setEasterEggAudioUrl } from './greetingCache';

/** The running generations, by the ids of the festival and the voice. */
const runningGenerations = new Map<string, Promise<string | undefined>>();

/**
 * Resolves to the URL of a festival's greeting in the given voice, or to undefined if the audio
 * cannot be generated. Never rejects.
 *
 * Generates each greeting only once, because the user pays for it. If the user leaves the chat during
 * the generation and sends the greeting again, the second call waits for the same audio.
 */
export async function getGreetingAudioUrl(
  config: EasterEggConfig,
  voiceId: string,
): Promise<string | undefined> {
  const cachedUrl = getEasterEggAudioUrl(config.trackInfo, voiceId);
  if (cachedUrl) return cachedUrl;
  const key = `${config.trackInfo} ${voiceId}`;
  const generation = runningGenerations.get(key) ?? generateGreetingAudio(config, voiceId);
  runningGenerations.set(key, generation);
  try {
    return await generation;
  } finally {
    runningGenerations.delete(key);
  }
}

async function generateGreetingAudio(
  { trackInfo, content }: EasterEggConfig,
  voiceId: string,
): Promise<string | undefined> {
  const session = getSessionSignal();
  try {
    const { data: url } = await getAiAudioAsync(content, voiceId);
    if (!url || session.aborted) return undefined;
    setEasterEggAudioUrl(trackInfo, voiceId, url);
    return url;
  } catch (error) {
    logger.error('Easter egg audio generation failed', error);
    return undefined;
  }
}

import { getAiAudioAsync } from '@/ai/jobs/audioJobs';
import { logger } from '@/core/diagnostics';
import { getSessionSignal, memoizeUntilSignOut } from '@/core/events';
import type { EasterEggConfig } from './easterEggs';
import { getEasterEggAudioUrl, setEasterEggAudioUrl } from './greetingCache';

/** The greetings that are being generated, by the ids of the festival and the voice. */
const getRunningGenerations = memoizeUntilSignOut(
  () => new Map<string, Promise<string | undefined>>(),
);

/**
 * Reuses audio that exists or is being generated, because the user pays for each generation.
 * Resolves to undefined if the generation fails. Never rejects.
 */
export async function getGreetingAudioUrl(
  config: EasterEggConfig,
  voiceId: string,
): Promise<string | undefined> {
  const cachedUrl = getEasterEggAudioUrl(config.trackInfo, voiceId);
  if (cachedUrl) return cachedUrl;

  const runningGenerations = getRunningGenerations();
  const key = `${config.trackInfo} ${voiceId}`;
  const running = runningGenerations.get(key);
  if (running) return running;
  const generation = generateGreetingAudio(config, voiceId).finally(() =>
    runningGenerations.delete(key),
  );
  runningGenerations.set(key, generation);
  return generation;
}

/** Resolves to undefined if the generation fails or the user signs out. Never rejects. */
async function generateGreetingAudio(
  { trackInfo: festivalId, content }: EasterEggConfig,
  voiceId: string,
): Promise<string | undefined> {
  const session = getSessionSignal();
  const audio = await getAiAudioAsync(content, voiceId).catch((error: unknown) => {
    logger.error('Easter egg audio generation failed', error);
    return undefined;
  });
  if (!audio?.data || session.aborted) return undefined;
  setEasterEggAudioUrl(festivalId, voiceId, audio.data);
  return audio.data;
}

import { voiceApi, type VoiceProfile } from './voiceApi';

const PAGE_SIZE = 10;

/** Fetches all cloned voices that the user has saved. */
export async function fetchClonedVoices(): Promise<VoiceProfile[]> {
  const voices: VoiceProfile[] = [];
  const requestedKeys = new Set<string>();
  let loadMoreKey = '';
  do {
    requestedKeys.add(loadMoreKey);
    const page = await voiceApi.getList({ limit: PAGE_SIZE, loadMoreKey });
    voices.push(...page.profiles);
    loadMoreKey = page.loadMoreKey ?? '';
    // If the server returns a key twice, stop, because the pages would repeat endlessly.
  } while (loadMoreKey && !requestedKeys.has(loadMoreKey));
  return voices;
}

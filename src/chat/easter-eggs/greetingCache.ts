import { readStoredJson, STORAGE_KEYS, SyncStorage } from '@/core/state';

/** URLs of the generated audio files, by the ids of the festival and the voice. */
type GreetingUrlsByFestivalAndVoice = Record<string, Record<string, string>>;

const LEGACY_STORAGE_KEY = 'christmas_audio_cache';

const readCachedUrls = () =>
  readStoredJson<GreetingUrlsByFestivalAndVoice>(STORAGE_KEYS.EASTER_EGG_AUDIO_CACHE, {});

export const getEasterEggAudioUrl = (festivalId: string, voiceId: string): string | undefined =>
  readCachedUrls()[festivalId]?.[voiceId];

export function setEasterEggAudioUrl(festivalId: string, voiceId: string, url: string): void {
  const cachedUrls = readCachedUrls();
  const updatedUrls: GreetingUrlsByFestivalAndVoice = {
    ...cachedUrls,
    [festivalId]: { ...cachedUrls[festivalId], [voiceId]: url },
  };
  SyncStorage.trySetItem(STORAGE_KEYS.EASTER_EGG_AUDIO_CACHE, JSON.stringify(updatedUrls));
}

/**
 * Deletes the cached greetings, including those that earlier app versions have stored under another
 * key.
 */
export function clearEasterEggStorage(): void {
  SyncStorage.removeItem(STORAGE_KEYS.EASTER_EGG_AUDIO_CACHE);
  SyncStorage.removeItem(LEGACY_STORAGE_KEY);
}

import { readStoredJson, STORAGE_KEYS, SyncStorage } from '@/core/state';

/** URLs of the generated greetings, by festival and by voice id. */
type Greetings = Record<string, Record<string, string>>;

const OLD_KEY = 'christmas_audio_cache';

const readGreetings = () => readStoredJson<Greetings>(STORAGE_KEYS.EASTER_EGG_AUDIO_CACHE, {});

export const getEasterEggAudioUrl = (egg: string, voiceId: string): string | undefined =>
  readGreetings()[egg]?.[voiceId];

export function setEasterEggAudioUrl(egg: string, voiceId: string, url: string): void {
  const greetings = readGreetings();
  const changed: Greetings = { ...greetings, [egg]: { ...greetings[egg], [voiceId]: url } };
  SyncStorage.note(STORAGE_KEYS.EASTER_EGG_AUDIO_CACHE, JSON.stringify(changed));
}

/** Clears the cached greetings, also those under the key of earlier app versions. */
export function clearEasterEggStorage(): void {
  SyncStorage.removeItem(STORAGE_KEYS.EASTER_EGG_AUDIO_CACHE);
  SyncStorage.removeItem(OLD_KEY);
}

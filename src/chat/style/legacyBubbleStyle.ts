import { atom } from 'jotai';
import { configAtom, readStoredJson, store, STORAGE_KEYS } from '@/core/state';
import type { ChatConfig } from '@/model';
import type { CustomBubbleStyle } from '../message/style/chatStyle';

/*
 * Earlier app versions stored one set of custom colours for all chats. These colours apply until
 * the user chooses a bubble.
 */

function readLegacyStyle(): CustomBubbleStyle | undefined {
  const config = readStoredJson<Partial<ChatConfig> | null>(STORAGE_KEYS.CONFIG, null);
  const style = config?.customBubbleStyle;
  return typeof style === 'object' && style !== null ? style : undefined;
}

/** Incrementing this number makes `legacyBubbleStyleAtom` read the storage again. */
const readCountAtom = atom(0);

export const legacyBubbleStyleAtom = atom((get) => {
  get(readCountAtom);
  return readLegacyStyle();
});

export const getLegacyCustomBubbleStyle = (): CustomBubbleStyle | undefined =>
  store.get(legacyBubbleStyleAtom);

/**
 * Makes `legacyBubbleStyleAtom` read the storage again. Call this at the end of a session.
 * Otherwise the next account would see the previous user's colours.
 */
export const resetLegacyCustomBubbleStyleCache = (): void =>
  store.set(readCountAtom, (readCount) => readCount + 1);

/** Removes the legacy colours from the storage. */
export function clearLegacyCustomBubbleStyle(): void {
  const { customBubbleStyle, ...config } = store.get(configAtom);
  if (customBubbleStyle !== undefined) store.set(configAtom, config);
  resetLegacyCustomBubbleStyleCache();
}

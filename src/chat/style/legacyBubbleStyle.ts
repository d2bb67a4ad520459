import { atom } from 'jotai';
import { configAtom, readStoredJson, store, STORAGE_KEYS } from '@/core/state';
import type { ChatConfig } from '@/model';
import type { CustomBubbleStyle } from '../message/style/chatStyle';

/*
 * Earlier app versions stored a single set of custom colours for all chats. A chat uses these
 * colours until the user chooses another style for its bubbles.
 */

function readLegacyStyle(): CustomBubbleStyle | undefined {
  const config = readStoredJson<Partial<ChatConfig> | null>(STORAGE_KEYS.CONFIG, null);
  const style = config?.customBubbleStyle;
  return typeof style === 'object' && style !== null ? style : undefined;
}

/** Changing this number makes `legacyBubbleStyleAtom` read the storage again. */
const storageReadCountAtom = atom(0);

export const legacyBubbleStyleAtom = atom((get) => {
  get(storageReadCountAtom);
  return readLegacyStyle();
});

export const getLegacyCustomBubbleStyle = (): CustomBubbleStyle | undefined =>
  store.get(legacyBubbleStyleAtom);

/**
 * Makes `legacyBubbleStyleAtom` read the storage again. Must be called when the user signs out,
 * because the next user would see the colours of the previous user.
 */
export const resetLegacyCustomBubbleStyleCache = (): void =>
  store.set(storageReadCountAtom, (readCount) => readCount + 1);

export function clearLegacyCustomBubbleStyle(): void {
  const { customBubbleStyle, ...config } = store.get(configAtom);
  if (customBubbleStyle !== undefined) store.set(configAtom, config);
  resetLegacyCustomBubbleStyleCache();
}

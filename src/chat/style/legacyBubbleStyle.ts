import { atom } from 'jotai';
import { configAtom, readStoredJson, store, STORAGE_KEYS } from '@/core/state';
import type { ChatConfig } from '@/model';
import type { CustomBubbleStyle } from '../message/style/chatStyle';

/* Earlier versions kept one set of colours for all chats. It holds until a bubble is chosen. */

function readStoredStyle(): CustomBubbleStyle | undefined {
  const config = readStoredJson<Partial<ChatConfig> | null>(STORAGE_KEYS.CONFIG, null);
  const style = config?.customBubbleStyle;
  return typeof style === 'object' && style !== null ? style : undefined;
}

/** Another number has the stored configuration read again. */
const readingAtom = atom(0);

export const legacyBubbleStyleAtom = atom((get) => {
  get(readingAtom);
  return readStoredStyle();
});

export const getLegacyCustomBubbleStyle = (): CustomBubbleStyle | undefined =>
  store.get(legacyBubbleStyleAtom);

/** For the end of a session: the next account must not find the colours of the last one. */
export const resetLegacyCustomBubbleStyleCache = (): void =>
  store.set(readingAtom, (reading) => reading + 1);

/** Removes the colours for good. */
export function clearLegacyCustomBubbleStyle(): void {
  const { customBubbleStyle, ...config } = store.get(configAtom);
  if (customBubbleStyle !== undefined) store.set(configAtom, config);
  resetLegacyCustomBubbleStyleCache();
}

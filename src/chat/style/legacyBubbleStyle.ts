import { atom } from 'jotai';
import { configAtom, atomStore, STORAGE_KEYS } from '@/core/state';
import { reloadPersistedAtom } from '@/core/state/createPersistedAtom';
import type { CustomBubbleStyle } from '../message/style/chatStyle';

/*
 * Earlier app versions stored a single set of custom colours for all chats, among the user's
 * settings. A chat uses these colours until the user chooses another style for its bubbles.
 */

export const legacyBubbleStyleAtom = atom((get): CustomBubbleStyle | undefined => {
  const { customBubbleStyle: style } = get(configAtom);
  return typeof style === 'object' && style !== null ? style : undefined;
});

export const getLegacyCustomBubbleStyle = (): CustomBubbleStyle | undefined =>
  atomStore.get(legacyBubbleStyleAtom);

/**
 * Call this after a sign-out has deleted the stored settings. Otherwise, the next user would see
 * the previous user's colours.
 */
export const resetLegacyCustomBubbleStyleCache = (): void =>
  reloadPersistedAtom(STORAGE_KEYS.CONFIG);

export function clearLegacyCustomBubbleStyle(): void {
  const { customBubbleStyle, ...config } = atomStore.get(configAtom);
  if (customBubbleStyle !== undefined) atomStore.set(configAtom, config);
}

import { atomStore } from './accountState';
import { createPersistedAtom, readStoredJson } from './createPersistedAtom';
import { STORAGE_KEYS } from './storageKeys';
import { SyncStorage } from './syncStorage';

type LegacyRoleplayStates = Record<string, { enabled?: unknown } | null> | null;

/**
 * Converts the switches for immersive roleplay from early app versions, which stored an object for
 * each chat instead of a boolean.
 */
function convertLegacyRoleplayStates(): void {
  if (!SyncStorage.getItem(STORAGE_KEYS.IMMERSIVE_ROLEPLAY_LEGACY_STATES)) return;
  const hasNewSetting = !!SyncStorage.getItem(STORAGE_KEYS.IMMERSIVE_ROLEPLAY_ENABLED);
  const legacyStates = readStoredJson<LegacyRoleplayStates>(
    STORAGE_KEYS.IMMERSIVE_ROLEPLAY_LEGACY_STATES,
    null,
  );
  if (!hasNewSetting && legacyStates && typeof legacyStates === 'object') {
    const enabledMap: Record<string, boolean> = {};
    for (const [chatId, state] of Object.entries(legacyStates)) {
      if (state?.enabled === true) enabledMap[chatId] = true;
    }
    SyncStorage.setItem(STORAGE_KEYS.IMMERSIVE_ROLEPLAY_ENABLED, JSON.stringify(enabledMap));
  }
  SyncStorage.removeItem(STORAGE_KEYS.IMMERSIVE_ROLEPLAY_LEGACY_STATES);
}

convertLegacyRoleplayStates();

export const immersiveRoleplayEnabledMapAtom = createPersistedAtom<Record<string, boolean>>(
  STORAGE_KEYS.IMMERSIVE_ROLEPLAY_ENABLED,
  {},
);
/**
 * Whether the chat settings show the switch for immersive roleplay, in which the role continues a
 * story.
 */
export const immersiveRoleplayEntryVisibleAtom = createPersistedAtom(
  STORAGE_KEYS.IMMERSIVE_ROLEPLAY_ENTRY_VISIBLE,
  false,
);

export const isImmersiveRoleplayEnabled = (contactId: string): boolean =>
  atomStore.get(immersiveRoleplayEnabledMapAtom)[contactId] ?? false;

export function setImmersiveRoleplayEnabled(contactId: string, enabled: boolean): void {
  atomStore.set(immersiveRoleplayEnabledMapAtom, (map) => ({ ...map, [contactId]: enabled }));
}

export function removeImmersiveRoleplayEnabled(contactId: string): void {
  atomStore.set(immersiveRoleplayEnabledMapAtom, ({ [contactId]: _, ...rest }) => rest);
}

export function setImmersiveRoleplayEntryVisible(visible: boolean): void {
  atomStore.set(immersiveRoleplayEntryVisibleAtom, visible);
}

import { store } from './accountState';
import { persistedAtom, readStoredJson } from './persistedAtom';
import { STORAGE_KEYS } from './storageKeys';
import { SyncStorage } from './syncStorage';

/** Earlier versions kept a record for each chat; what is switched on is carried over once. */
function convertLegacyStates(): void {
  if (!SyncStorage.getItem(STORAGE_KEYS.IMMERSIVE_ROLEPLAY_LEGACY_STATES)) return;
  if (!SyncStorage.getItem(STORAGE_KEYS.IMMERSIVE_ROLEPLAY_ENABLED)) {
    const states = readStoredJson<Record<string, { enabled?: unknown } | null> | null>(
      STORAGE_KEYS.IMMERSIVE_ROLEPLAY_LEGACY_STATES,
      null,
    );
    if (states && typeof states === 'object') {
      const enabled = Object.entries(states).filter(([, state]) => state?.enabled === true);
      SyncStorage.setItem(
        STORAGE_KEYS.IMMERSIVE_ROLEPLAY_ENABLED,
        JSON.stringify(Object.fromEntries(enabled.map(([id]) => [id, true]))),
      );
    }
  }
  SyncStorage.removeItem(STORAGE_KEYS.IMMERSIVE_ROLEPLAY_LEGACY_STATES);
}

convertLegacyStates();

export const immersiveRoleplayEnabledMapAtom = persistedAtom<Record<string, boolean>>(
  STORAGE_KEYS.IMMERSIVE_ROLEPLAY_ENABLED,
  {},
);
/** The chat settings show the entry that switches the mode. */
export const immersiveRoleplayEntryVisibleAtom = persistedAtom(
  STORAGE_KEYS.IMMERSIVE_ROLEPLAY_ENTRY_VISIBLE,
  false,
);

export const isImmersiveRoleplayEnabled = (contactId: string): boolean =>
  store.get(immersiveRoleplayEnabledMapAtom)[contactId] ?? false;

export function setImmersiveRoleplayEnabled(contactId: string, enabled: boolean): void {
  store.set(immersiveRoleplayEnabledMapAtom, (map) => ({ ...map, [contactId]: enabled }));
}

export function removeImmersiveRoleplayEnabled(contactId: string): void {
  store.set(immersiveRoleplayEnabledMapAtom, ({ [contactId]: _, ...rest }) => rest);
}

export function setImmersiveRoleplayEntryVisible(visible: boolean): void {
  store.set(immersiveRoleplayEntryVisibleAtom, visible);
}

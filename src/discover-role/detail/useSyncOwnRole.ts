import { useEffect } from 'react';
import { updateRole } from '@/core/state';
import type { Contact } from '@/model';
import {
  isVersionChanged,
  mergeBotDetail,
  pickBotMediaFields,
  pickBotRuntimeFields,
  type EditorMode,
} from '@/roles';
import type { CreatorRole } from './useCreatorRole';

/** Updates the role in its creator's own list with the published version. */
export function useSyncOwnRole(
  ownRole: Contact | undefined,
  creatorRole: CreatorRole | undefined,
  creationMode: EditorMode,
): void {
  useEffect(() => {
    // A cached version may be older than the creator's latest changes, so do not use it.
    if (!ownRole || !creatorRole?.isFresh) return;
    const { role: published } = creatorRole;
    updateRole(ownRole.id, (role) => {
      const isChanged = isVersionChanged(role.settingVersion, published.settingVersion);
      const updated = isChanged
        ? mergeBotDetail(role, published, 'settings')
        : { ...role, ...pickBotRuntimeFields(published), ...pickBotMediaFields(published) };
      return { ...updated, id: role.id, creationMode };
    });
  }, [ownRole, creatorRole, creationMode]);
}

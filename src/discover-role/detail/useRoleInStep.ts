import { useEffect } from 'react';
import { changeRole } from '@/core/state';
import type { Contact } from '@/model';
import {
  isVersionChanged,
  mergeBotDetail,
  pickBotMediaFields,
  pickBotRuntimeFields,
  type EditorMode,
} from '@/roles';
import type { CreatorRole } from './useCreatorRole';

/** Brings a creator's own role in line with what is published of it. */
export function useRoleInStep(
  own: Contact | undefined,
  creatorRole: CreatorRole | undefined,
  creationMode: EditorMode,
): void {
  useEffect(() => {
    // A list may be older than what its creator has written since.
    if (!own || !creatorRole?.isFresh) return;
    const { role: published } = creatorRole;
    changeRole(own.id, (role) => ({
      ...(isVersionChanged(role.settingVersion, published.settingVersion)
        ? mergeBotDetail(role, published, 'settings')
        : { ...role, ...pickBotRuntimeFields(published), ...pickBotMediaFields(published) }),
      id: role.id,
      creationMode,
    }));
  }, [own, creatorRole, creationMode]);
}

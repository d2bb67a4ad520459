import { useEffect } from 'react';
import { updateRole } from '@/core/state';
import type { Contact } from '@/model';
import {
  isVersionChanged,
  mergeBotDetail,
  pickRoleReviewStatusAndImages,
  type EditorMode,
} from '@/roles';
import type { PublishedRole } from './publishedRole';

/**
 * When creators view one of their published roles, updates their own record of the role on this
 * device. Does nothing for other users.
 */
export function useCopyPublishedChangesToOwnRole(
  ownRole: Contact | undefined,
  publishedRole: PublishedRole | undefined,
  creationMode: EditorMode,
): void {
  useEffect(() => {
    // Only use the latest version, because cached versions may be older than the creator's last
    // changes.
    if (!ownRole || publishedRole?.source !== 'latest') return;
    const { role: published } = publishedRole;
    updateRole(ownRole.id, (role) => {
      const isChanged = isVersionChanged(role.settingVersion, published.settingVersion);
      const updated = isChanged
        ? mergeBotDetail(role, published, 'settings')
        : { ...role, ...pickRoleReviewStatusAndImages(published) };
      return { ...updated, id: role.id, creationMode };
    });
  }, [ownRole, publishedRole, creationMode]);
}

import { useEffect } from 'react';
import { contactsAtom, updateRole, useAtomValue } from '@/core/state';
import {
  isVersionChanged,
  mergeBotDetail,
  pickRoleReviewStatusAndImages,
  toEditorMode,
} from '@/roles';
import { findContactByBotId } from './findContact';
import type { PublishedRole } from './publishedRole';

/**
 * When creators view one of their published roles, updates their own record of the role on this
 * device. Does nothing for other users.
 */
export function useCopyPublishedChangesToOwnRole(
  botId: string | undefined,
  publishedRole: PublishedRole | undefined,
): void {
  const ownRole = findContactByBotId(useAtomValue(contactsAtom), botId);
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
      const creationMode = toEditorMode({ remoteMode: published.creationMode });
      return { ...updated, id: role.id, creationMode };
    });
  }, [ownRole, publishedRole]);
}

import type { useGroupAvatarRefresh } from '@/chat';
import { copyAvatarForWidget } from '@/core/widget';
import { getRoleEditorMode, type RoleEditorSettings } from '../rules';
import { createContact } from '../save/createContact';
import { updateContact } from '../save/updateContact';

/** Functions that update the role's groups. They never reject. */
export type GroupUpdates = Pick<
  ReturnType<typeof useGroupAvatarRefresh>,
  'refreshGroupAvatarsForContact' | 'refreshGroupMembersForContact'
>;

interface StoreRoleOptions {
  isCreate: boolean;
  /** The role before the user's changes. */
  baseline: RoleEditorSettings;
  groupUpdates: GroupUpdates;
  /** Called when the server has stored an existing role, before the app updates its own data. */
  onAccepted: () => void;
}

/**
 * Stores a reviewed role on the server and on this device. Resolves to whether the role was stored.
 * Shows errors to the user, and never rejects.
 */
export async function storeRole(
  settings: RoleEditorSettings,
  { isCreate, baseline, groupUpdates, onAccepted }: StoreRoleOptions,
): Promise<boolean> {
  const role = {
    ...settings,
    creationMode: getRoleEditorMode(settings),
    creatorName: settings.creatorName?.trim() ?? '',
  };
  const isStored = isCreate
    ? await createContact(role)
    : await updateContact({ baseline, settings: role, onAccepted });
  if (!isStored) return false;
  updateAvatarInWidget(role, baseline);
  if (!isCreate) await updateRoleInGroups(role, baseline, groupUpdates);
  return true;
}

function updateAvatarInWidget(role: RoleEditorSettings, baseline: RoleEditorSettings): void {
  if (typeof role.avatar !== 'string' || role.avatar === baseline.avatar) return;
  const oldAvatar = typeof baseline.avatar === 'string' ? baseline.avatar : undefined;
  void copyAvatarForWidget(role.avatar, oldAvatar);
}

async function updateRoleInGroups(
  role: RoleEditorSettings,
  baseline: RoleEditorSettings,
  groupUpdates: GroupUpdates,
): Promise<void> {
  if (role.avatar !== baseline.avatar) {
    // This call also updates the role's name in the groups, so a new name needs no second call.
    await groupUpdates.refreshGroupAvatarsForContact(role);
  } else if (role.name !== baseline.name) {
    groupUpdates.refreshGroupMembersForContact(role);
  }
}

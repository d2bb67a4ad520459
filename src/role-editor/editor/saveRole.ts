import type { useGroupAvatarRefresh } from '@/chat';
import { API_ERROR_TOAST } from '@/core/api';
import { i18n } from '@/core/i18n';
import { processWidgetAvatarUri } from '@/core/widget';
import { toast } from '@/platform/toast';
import type { RoleReviewResult } from '../review/reviewRoleSettings';
import { getRoleEditorMode, type RoleEditorSettings } from '../rules';
import { createContact } from '../save/createContact';
import { updateContact } from '../save/updateContact';
import type { RoleDraft } from './roleDraft';
import type { RoleSaveStep } from './roleSaveStep';
import { showFormIssue, type RoleFormValidationOptions } from './showFormIssue';

/** Functions that update the role's groups. They never reject. */
export type GroupUpdates = Pick<
  ReturnType<typeof useGroupAvatarRefresh>,
  'refreshGroupAvatarsForContact' | 'refreshGroupMembersForContact'
>;

export interface SaveRoleOptions extends RoleFormValidationOptions {
  /** Returns the newest draft, with the changes that were made since the save began. */
  getDraft: () => RoleDraft;
  /**
   * If a new avatar is being checked, returns a promise that resolves to whether the avatar is
   * accepted.
   */
  getAvatarCheck: () => Promise<boolean> | undefined;
  reviewRole: (settings: RoleEditorSettings) => Promise<RoleReviewResult>;
  groupUpdates: GroupUpdates;
}

function updateAvatarInWidget(saved: RoleEditorSettings, baseline: RoleEditorSettings): void {
  if (typeof saved.avatar !== 'string' || saved.avatar === baseline.avatar) return;
  const oldAvatar = typeof baseline.avatar === 'string' ? baseline.avatar : undefined;
  void processWidgetAvatarUri(saved.avatar, oldAvatar);
}

async function updateRoleInGroups(
  saved: RoleEditorSettings,
  baseline: RoleEditorSettings,
  groupUpdates: GroupUpdates,
): Promise<void> {
  if (saved.avatar !== baseline.avatar) {
    // This call also updates the role's name in the groups, so a new name needs no second call.
    await groupUpdates.refreshGroupAvatarsForContact(saved);
  } else if (saved.name !== baseline.name) {
    groupUpdates.refreshGroupMembersForContact(saved);
  }
}

/**
 * Validates the role in the editor's form, has the server review it, and stores it. Resolves to
 * whether the role was saved. Shows errors to the user, and never rejects.
 */
export async function saveRole(
  options: SaveRoleOptions,
  { isOpen, onStep }: { isOpen: () => boolean; onStep: (step: RoleSaveStep) => void },
): Promise<boolean> {
  const { isCreate, getDraft, getAvatarCheck, reviewRole, groupUpdates } = options;
  if (showFormIssue(getDraft().settings, options)) return false;

  const avatarCheck = getAvatarCheck();
  if (avatarCheck) {
    onStep('checkingAvatar');
    const isAvatarAccepted = await avatarCheck;
    if (!isAvatarAccepted) return false;
  }

  // Read the draft after the avatar check, which adds the accepted avatar to the draft. Until the
  // save ends, a sheet or a loading screen covers the form, so the user cannot change the draft.
  const { settings: draftSettings, baseline } = getDraft();
  onStep('reviewing');
  const review = await reviewRole(draftSettings);
  if (!isOpen() || !review.approved) return false;
  // Check the form again, because the review may have removed all words of a required field.
  if (showFormIssue(review.settings, options)) return false;

  onStep('storing');
  const settings = {
    ...review.settings,
    creationMode: getRoleEditorMode(review.settings),
    creatorName: review.settings.creatorName?.trim() ?? '',
  };
  const isStored = isCreate
    ? await createContact(settings)
    : await updateContact({ baseline, settings, onAccepted: () => onStep('accepted') });
  if (!isStored) return false;

  updateAvatarInWidget(settings, baseline);
  if (!isCreate) await updateRoleInGroups(settings, baseline, groupUpdates);
  // This success toast replaces the error toast of an earlier attempt to save.
  if (isOpen()) toast.success(i18n.t(isCreate ? '创建成功' : '保存成功'), API_ERROR_TOAST);
  return true;
}

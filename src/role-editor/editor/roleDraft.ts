import type { RoleEditorMode } from '@/roles/contacts';
import {
  creatorNameAfterModeSwitch,
  defaultCreatorNameForMode,
  getRoleEditorMode,
  switchMode,
  type PersonaFieldLabels,
  type PersonaFormatOptions,
  type RoleEditorSettings,
  type SettingsBeforeAndAfterModeSwitch,
  type UserNicknameAndCreatorNickname,
} from '../rules';

/**
 * The state of the form: the edited role (`settings`), and what is needed to undo a switch between
 * the modes `basic` and `professional`.
 */
export interface RoleDraft extends SettingsBeforeAndAfterModeSwitch {
  /** The role before the user's changes, for finding unsaved changes. */
  baseline: RoleEditorSettings;
}

export type RoleSettingsUpdater = (settings: RoleEditorSettings) => RoleEditorSettings;

/** Changes the role in the draft, and marks the draft as changed by the user. */
export function updateRoleSettingsInDraft(
  draft: RoleDraft,
  update: RoleSettingsUpdater,
): RoleDraft {
  const settings = update(draft.settings);
  return settings === draft.settings ? draft : { ...draft, settings, dirty: true };
}

/** Fills in the creator's name if it was not known yet when the form opened. */
export function fillMissingCreatorName(
  draft: RoleDraft,
  names: UserNicknameAndCreatorNickname,
): RoleDraft {
  const { settings, baseline } = draft;
  if (settings.creatorName !== undefined) return draft;
  const creatorName = defaultCreatorNameForMode(getRoleEditorMode(settings), names);
  if (!creatorName) return draft;
  // Also add the name to `baseline`. Otherwise, the name would count as an unsaved change by the
  // user.
  return {
    ...draft,
    settings: { ...settings, creatorName },
    baseline: { ...baseline, creatorName },
  };
}

export function toggleRoleEditorMode(
  draft: RoleDraft,
  nicknames: UserNicknameAndCreatorNickname,
  labels: PersonaFieldLabels,
  options: PersonaFormatOptions,
): RoleDraft {
  const { settings, baseline } = draft;
  const fromMode = getRoleEditorMode(settings);
  const toMode: RoleEditorMode = fromMode === 'basic' ? 'professional' : 'basic';
  const switched = switchMode(draft, toMode, labels, options);
  // If `switchMode` has restored the role from the old snapshot, it returns no new snapshot. The
  // creator's name is then restored, too.
  if (!switched.snapshot) return { ...switched, baseline };
  const currentName = settings.creatorName;
  const creatorName = creatorNameAfterModeSwitch({ currentName, fromMode, toMode, ...nicknames });
  return { ...switched, settings: { ...switched.settings, creatorName }, baseline };
}

import { i18n } from '@/core/i18n';
import type { RoleEditorMode } from '@/roles/contacts';
import {
  creatorNameAfterModeSwitch,
  DEFAULT_LABELS,
  defaultCreatorNameForMode,
  getRoleEditorMode,
  MERGE_KEYS,
  switchMode,
  type AuthorNicknames,
  type PersonaFieldLabels,
  type RoleEditorSettings,
  type SettingsBeforeAndAfterModeSwitch,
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
export function fillMissingCreatorName(draft: RoleDraft, nicknames: AuthorNicknames): RoleDraft {
  const { settings, baseline } = draft;
  if (settings.creatorName !== undefined) return draft;
  const creatorName = defaultCreatorNameForMode(getRoleEditorMode(settings), nicknames);
  if (!creatorName) return draft;
  // Also add the name to `baseline`. Otherwise, the name would count as an unsaved change by the
  // user.
  return {
    ...draft,
    settings: { ...settings, creatorName },
    baseline: { ...baseline, creatorName },
  };
}

/** Translates the labels of the fields that become part of the persona in the basic mode. */
const translatePersonaFieldLabels = (): PersonaFieldLabels =>
  // The cast restores the types of the keys, which `Object.fromEntries` drops.
  Object.fromEntries(
    MERGE_KEYS.map((key) => [key, i18n.t(DEFAULT_LABELS[key])]),
  ) as PersonaFieldLabels;

export function toggleRoleEditorMode(draft: RoleDraft, nicknames: AuthorNicknames): RoleDraft {
  const { settings, baseline } = draft;
  const fromMode = getRoleEditorMode(settings);
  const toMode: RoleEditorMode = fromMode === 'basic' ? 'professional' : 'basic';
  const switched = switchMode(draft, toMode, translatePersonaFieldLabels(), {
    language: i18n.language,
    ageUnit: i18n.t('岁'),
  });
  // If `switchMode` has restored the role from the old snapshot, it returns no new snapshot. The
  // creator's name is then restored, too.
  if (!switched.snapshot) return { ...switched, baseline };
  const currentName = settings.creatorName;
  const creatorName = creatorNameAfterModeSwitch({ currentName, fromMode, toMode, ...nicknames });
  return { ...switched, settings: { ...switched.settings, creatorName }, baseline };
}

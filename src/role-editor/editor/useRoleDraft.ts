import { atom, type PrimitiveAtom } from 'jotai';
import { useCallback, useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useAtom } from '@/core/state';
import type { EditorMode } from '@/roles/contacts';
import {
  creatorNameAfterModeSwitch,
  DEFAULT_LABELS,
  defaultCreatorNameForMode,
  getCreationMode,
  MERGE_KEYS,
  switchMode,
  type CreatorNicknames,
  type MergeLabels,
  type MergeOptions,
  type ModeSwitchState,
  type RoleEditorSettings,
} from '../rules';

/** The state of the form. */
export interface RoleDraft extends ModeSwitchState {
  /** The role without the user's changes. */
  baseline: RoleEditorSettings;
}

export type RoleDraftAtom = PrimitiveAtom<RoleDraft>;

export type SettingsUpdater = (settings: RoleEditorSettings) => RoleEditorSettings;

function editDraft(draft: RoleDraft, update: SettingsUpdater): RoleDraft {
  const settings = update(draft.settings);
  return settings === draft.settings ? draft : { ...draft, settings, dirty: true };
}

/** Fills in the creator's name if it was not known yet when the form opened. */
function fillCreatorName(draft: RoleDraft, names: CreatorNicknames, isCreate: boolean): RoleDraft {
  const { settings, baseline } = draft;
  if (settings.creatorName !== undefined) return draft;
  const creatorName = defaultCreatorNameForMode(getCreationMode(settings), names);
  if (!creatorName) return draft;
  // The user has not entered this name, so it must not count as a change. Add it to the baseline,
  // too.
  const fillsBaseline = isCreate || baseline.creatorName === undefined;
  return {
    ...draft,
    settings: { ...settings, creatorName },
    baseline: fillsBaseline ? { ...baseline, creatorName } : baseline,
  };
}

function toggleDraftMode(
  draft: RoleDraft,
  nicknames: CreatorNicknames,
  labels: MergeLabels,
  options: MergeOptions,
): RoleDraft {
  const { settings, baseline } = draft;
  const fromMode = getCreationMode(settings);
  const toMode: EditorMode = fromMode === 'basic' ? 'professional' : 'basic';
  const switched = switchMode(draft, toMode, labels, options);
  // Without a snapshot, the user has switched back to the earlier mode. `switchMode` has then
  // restored the role from before the last switch, including the creator's name.
  if (!switched.snapshot) return { ...switched, baseline };
  const currentName = settings.creatorName;
  const creatorName = creatorNameAfterModeSwitch({ currentName, fromMode, toMode, ...nicknames });
  return { ...switched, settings: { ...switched.settings, creatorName }, baseline };
}

/**
 * State of the role that the form edits. The draft is in an atom, so that a save can read the
 * user's latest changes after an `await`.
 */
export function useRoleDraft(
  initialSettings: RoleEditorSettings,
  isCreate: boolean,
  { userNickname, creatorNickname }: CreatorNicknames,
) {
  const { t, i18n } = useTranslation();
  const [draftAtom] = useState<RoleDraftAtom>(() =>
    atom<RoleDraft>({ settings: initialSettings, baseline: initialSettings, dirty: false }),
  );
  const [draft, setDraft] = useAtom(draftAtom);

  useEffect(() => {
    setDraft((now) => fillCreatorName(now, { userNickname, creatorNickname }, isCreate));
  }, [setDraft, isCreate, userNickname, creatorNickname]);

  const setSettingsFromUser = useCallback(
    (update: SettingsUpdater) => setDraft((now) => editDraft(now, update)),
    [setDraft],
  );

  const toggleCreationMode = () => {
    // The cast restores the types of the keys, which `Object.fromEntries` drops.
    const labels = Object.fromEntries(
      MERGE_KEYS.map((key) => [key, t(DEFAULT_LABELS[key])]),
    ) as MergeLabels;
    const options = { language: i18n.language, ageUnit: t('岁') };
    setDraft((now) => toggleDraftMode(now, { userNickname, creatorNickname }, labels, options));
  };

  return { draftAtom, draft, setSettingsFromUser, toggleCreationMode };
}

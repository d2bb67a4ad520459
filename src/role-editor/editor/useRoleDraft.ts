import { atom, type PrimitiveAtom } from 'jotai';
import { useCallback, useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { atomStore, useAtom } from '@/core/state';
import {
  DEFAULT_LABELS,
  MERGE_KEYS,
  type PersonaFieldLabels,
  type RoleEditorSettings,
  type UserNicknameAndCreatorNickname,
} from '../rules';
import {
  fillMissingCreatorName,
  toggleRoleEditorMode,
  updateRoleSettingsInDraft,
  type RoleDraft,
  type RoleSettingsUpdater,
} from './roleDraft';

/** Translates the labels of the fields that become part of the persona in the basic mode. */
const translatePersonaFieldLabels = (t: (key: string) => string): PersonaFieldLabels =>
  // The cast restores the types of the keys, which `Object.fromEntries` drops.
  Object.fromEntries(MERGE_KEYS.map((key) => [key, t(DEFAULT_LABELS[key])])) as PersonaFieldLabels;

/**
 * Holds the role's settings while the user edits them. Uses `initialSettings` only in the first
 * render, so mount the form only after the settings have loaded.
 */
export function useRoleDraft(
  initialSettings: RoleEditorSettings,
  { userNickname, creatorNickname }: UserNicknameAndCreatorNickname,
) {
  const { t, i18n } = useTranslation();
  // An atom instead of a plain state, so that `getDraft` can read the newest draft.
  const [draftAtom] = useState<PrimitiveAtom<RoleDraft>>(() =>
    atom<RoleDraft>({ settings: initialSettings, baseline: initialSettings, dirty: false }),
  );
  const [draft, setDraft] = useAtom(draftAtom);

  useEffect(() => {
    setDraft((now) => fillMissingCreatorName(now, { userNickname, creatorNickname }));
  }, [setDraft, userNickname, creatorNickname]);

  const setSettingsFromUser = useCallback(
    (update: RoleSettingsUpdater) => setDraft((now) => updateRoleSettingsInDraft(now, update)),
    [setDraft],
  );

  const toggleCreationMode = () => {
    const nicknames = { userNickname, creatorNickname };
    const options = { language: i18n.language, ageUnit: t('岁') };
    setDraft((now) =>
      toggleRoleEditorMode(now, nicknames, translatePersonaFieldLabels(t), options),
    );
  };

  return {
    draft,
    /** Returns the newest draft. Needed after an `await`, when `draft` can be outdated. */
    getDraft: () => atomStore.get(draftAtom),
    setSettingsFromUser,
    toggleCreationMode,
  };
}

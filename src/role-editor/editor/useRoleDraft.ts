import { atom, type PrimitiveAtom } from 'jotai';
import { useCallback, useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useAtom } from '@/core/state';
import {
  DEFAULT_LABELS,
  MERGE_KEYS,
  type PersonaFieldLabels,
  type RoleEditorSettings,
  type UserNicknameAndCreatorNickname,
} from '../rules';
import {
  fillMissingCreatorName,
  toggleProMode,
  updateRoleSettingsInDraft,
  type RoleDraft,
  type RoleSettingsUpdater,
} from './roleDraft';

export type RoleDraftAtom = PrimitiveAtom<RoleDraft>;

/** Translates the labels of the fields that become part of the persona in the basic mode. */
const translatePersonaFieldLabels = (t: (key: string) => string): PersonaFieldLabels =>
  // The cast restores the types of the keys, which `Object.fromEntries` drops.
  Object.fromEntries(MERGE_KEYS.map((key) => [key, t(DEFAULT_LABELS[key])])) as PersonaFieldLabels;

/**
 * Holds the role's settings while the user edits them. Components use `draft` and
 * `setSettingsFromUser`. The function that saves the role reads `draftAtom`, because `draft` can be
 * outdated after an `await`.
 */
export function useRoleDraft(
  initialSettings: RoleEditorSettings,
  { userNickname, creatorNickname }: UserNicknameAndCreatorNickname,
) {
  const { t, i18n } = useTranslation();
  const [draftAtom] = useState<RoleDraftAtom>(() =>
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
    setDraft((now) => toggleProMode(now, nicknames, translatePersonaFieldLabels(t), options));
  };

  return { draftAtom, draft, setSettingsFromUser, toggleCreationMode };
}

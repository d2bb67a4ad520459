import { atom, type PrimitiveAtom } from 'jotai';
import { useCallback, useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useAtom } from '@/core/state';
import {
  DEFAULT_LABELS,
  MERGE_KEYS,
  type CreatorNicknames,
  type LabelsOfFieldsMergedIntoPersona,
  type RoleEditorSettings,
} from '../rules';
import {
  editDraft,
  fillMissingCreatorName,
  toggleProfessionalMode,
  type RoleDraft,
  type SettingsUpdater,
} from './roleDraft';

export type RoleDraftAtom = PrimitiveAtom<RoleDraft>;

/** Translates the labels of the fields that become part of the persona in the basic mode. */
const translateMergedFieldLabels = (t: (key: string) => string): LabelsOfFieldsMergedIntoPersona =>
  // The cast restores the types of the keys, which `Object.fromEntries` drops.
  Object.fromEntries(
    MERGE_KEYS.map((key) => [key, t(DEFAULT_LABELS[key])]),
  ) as LabelsOfFieldsMergedIntoPersona;

/**
 * Holds the role's settings while the user edits them. Components use `draft` and
 * `setSettingsFromUser`. The function that saves the role reads `draftAtom`, because `draft` can be
 * outdated after an `await`.
 */
export function useRoleDraft(
  initialSettings: RoleEditorSettings,
  { userNickname, creatorNickname }: CreatorNicknames,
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
    (update: SettingsUpdater) => setDraft((now) => editDraft(now, update)),
    [setDraft],
  );

  const toggleCreationMode = () => {
    const nicknames = { userNickname, creatorNickname };
    const options = { language: i18n.language, ageUnit: t('岁') };
    setDraft((now) =>
      toggleProfessionalMode(now, nicknames, translateMergedFieldLabels(t), options),
    );
  };

  return { draftAtom, draft, setSettingsFromUser, toggleCreationMode };
}

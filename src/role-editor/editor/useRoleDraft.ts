import { atom, type PrimitiveAtom } from 'jotai';
import { useCallback, useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useAtom } from '@/core/state';
import {
  DEFAULT_LABELS,
  MERGE_KEYS,
  type CreatorNicknames,
  type MergedFieldLabels,
  type RoleEditorSettings,
} from '../rules';
import {
  editDraft,
  fillCreatorName,
  toggleDraftMode,
  type RoleDraft,
  type SettingsUpdater,
} from './roleDraft';

export type RoleDraftAtom = PrimitiveAtom<RoleDraft>;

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
    setDraft((now) => fillCreatorName(now, { userNickname, creatorNickname }));
  }, [setDraft, userNickname, creatorNickname]);

  const setSettingsFromUser = useCallback(
    (update: SettingsUpdater) => setDraft((now) => editDraft(now, update)),
    [setDraft],
  );

  const toggleCreationMode = () => {
    // The cast restores the types of the keys, which `Object.fromEntries` drops.
    const labels = Object.fromEntries(
      MERGE_KEYS.map((key) => [key, t(DEFAULT_LABELS[key])]),
    ) as MergedFieldLabels;
    const options = { language: i18n.language, ageUnit: t('岁') };
    setDraft((now) => toggleDraftMode(now, { userNickname, creatorNickname }, labels, options));
  };

  return {
    draftAtom,
    draft,
    initialSettings,
    isCreate,
    setSettingsFromUser,
    toggleCreationMode,
  };
}

export type RoleDraftState = ReturnType<typeof useRoleDraft>;

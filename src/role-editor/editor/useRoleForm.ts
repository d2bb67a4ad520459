import { useCallback, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { EditorMode } from '@/roles/contacts';
import {
  creatorNameAfterModeSwitch,
  DEFAULT_LABELS,
  defaultCreatorNameForMode,
  isDirty,
  MERGE_KEYS,
  modeOf,
  switchMode,
  type MergeLabels,
  type Nicknames,
  type RoleEditorSettings,
  type SwitchState,
} from '../rules';

export type SettingsUpdate = (settings: RoleEditorSettings) => RoleEditorSettings;

interface Form extends SwitchState {
  /** The record without what the user has changed. */
  baseline: RoleEditorSettings;
}

/** The record that the screen fills in, and what has become of it since it was opened. */
export function useRoleForm(
  opened: RoleEditorSettings,
  isCreate: boolean,
  { userNickname, creatorNickname }: Nicknames,
) {
  const { t, i18n } = useTranslation();
  const [form, setForm] = useState<Form>({ settings: opened, baseline: opened, dirty: false });
  // A save that has waited for something needs the record as it is then, and not as it was drawn.
  const latest = useRef(form);
  const change = useCallback((update: (form: Form) => Form) => {
    latest.current = update(latest.current);
    setForm(latest.current);
  }, []);

  const setSettingsFromUser = useCallback(
    (update: SettingsUpdate) =>
      change((now) => {
        const settings = update(now.settings);
        return settings === now.settings ? now : { ...now, settings, dirty: true };
      }),
    [change],
  );

  useEffect(() => {
    change((now) => {
      if (now.settings.creatorName !== undefined) return now;
      const names = { userNickname, creatorNickname };
      const creatorName = defaultCreatorNameForMode(modeOf(now.settings), names);
      if (!creatorName) return now;
      const fillsBaseline = isCreate || now.baseline.creatorName === undefined;
      return {
        ...now,
        settings: { ...now.settings, creatorName },
        baseline: fillsBaseline ? { ...now.baseline, creatorName } : now.baseline,
      };
    });
  }, [change, isCreate, userNickname, creatorNickname]);

  const toggleCreationMode = () => {
    const labels = Object.fromEntries(
      MERGE_KEYS.map((key) => [key, t(DEFAULT_LABELS[key])]),
    ) as MergeLabels;
    const options = { language: i18n.language, ageUnit: t('岁') };
    change((now) => {
      const fromMode = modeOf(now.settings);
      const toMode: EditorMode = fromMode === 'basic' ? 'professional' : 'basic';
      const switched = switchMode(now, toMode, labels, options);
      // Without a new snapshot the earlier record has come back as it was.
      if (!switched.snapshot) return { ...switched, baseline: now.baseline };
      const currentName = now.settings.creatorName;
      const names = { currentName, fromMode, toMode, userNickname, creatorNickname };
      const creatorName = creatorNameAfterModeSwitch(names);
      return {
        ...switched,
        settings: { ...switched.settings, creatorName },
        baseline: now.baseline,
      };
    });
  };

  return {
    settings: form.settings,
    baseline: form.baseline,
    isChanged: isDirty(form),
    getSettings: useCallback(() => latest.current.settings, []),
    setSettingsFromUser,
    toggleCreationMode,
  };
}

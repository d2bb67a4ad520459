import { useCallback, useEffect, useRef, useState } from 'react';
import type { AuthorNicknames, RoleEditorSettings } from '../rules';
import {
  fillMissingCreatorName,
  toggleRoleEditorMode,
  updateRoleSettingsInDraft,
  type RoleDraft,
  type RoleSettingsUpdater,
} from './roleDraft';

/**
 * Holds the role's settings while the user edits them. Calls `createInitialSettings` only in the
 * first render, so mount the form only after the role has loaded.
 */
export function useRoleDraft(
  createInitialSettings: () => RoleEditorSettings,
  { userNickname, creatorNickname }: AuthorNicknames,
) {
  const [draft, setDraft] = useState<RoleDraft>(() => {
    const settings = createInitialSettings();
    return { settings, baseline: settings, dirty: false };
  });
  const newestDraft = useRef(draft);
  const changeDraft = useCallback((change: (draft: RoleDraft) => RoleDraft) => {
    newestDraft.current = change(newestDraft.current);
    setDraft(newestDraft.current);
  }, []);

  useEffect(() => {
    changeDraft((now) => fillMissingCreatorName(now, { userNickname, creatorNickname }));
  }, [changeDraft, userNickname, creatorNickname]);

  const setSettingsFromUser = useCallback(
    (update: RoleSettingsUpdater) => changeDraft((now) => updateRoleSettingsInDraft(now, update)),
    [changeDraft],
  );

  return {
    draft,
    /** Returns the newest draft. Needed after an `await`, when `draft` can be outdated. */
    getDraft: () => newestDraft.current,
    setSettingsFromUser,
    toggleCreationMode: () =>
      changeDraft((now) => toggleRoleEditorMode(now, { userNickname, creatorNickname })),
  };
}

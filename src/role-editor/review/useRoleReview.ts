import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { stripHints, type RoleEditorSettings } from '../rules';
import { reviewRoleSettings, type RoleReviewResult } from './reviewRoleSettings';

/** The sheet that shows the progress of a review, and what the user must change. */
export interface RoleReviewSheetState {
  /**
   * Whether the sheet is open. When it closes, the other fields keep their values, so that the text
   * stays visible during the animation.
   */
  visible: boolean;
  state: 'reviewing' | 'failed';
  /**
   * Why the review has failed: the role's name contains refused words (`words`), or the role as a
   * whole is refused (`ai`).
   */
  failReason?: 'words' | 'ai';
  /** The translated names of the fields that the user must change. */
  failedFields?: string[];
}

interface RoleReviewOptions {
  /** The role's settings when the form opens. */
  initialSettings: RoleEditorSettings;
  /** Any text, such as "true", starts a review of the role's texts when the form opens. */
  needOptimize?: string;
  isCreate: boolean;
  setSettingsFromUser: (update: (settings: RoleEditorSettings) => RoleEditorSettings) => void;
}

/**
 * Asks the server to review a role's texts, and holds the state of the sheet that shows the
 * progress and the result.
 */
export function useRoleReview({
  initialSettings,
  needOptimize,
  isCreate,
  setSettingsFromUser,
}: RoleReviewOptions) {
  const [roleModal, setRoleModal] = useState<RoleReviewSheetState>({
    visible: false,
    state: 'reviewing',
  });
  const closeRoleModal = () => setRoleModal((modal) => ({ ...modal, visible: false }));

  /** Shows the sheet during the review. Never rejects. */
  const reviewRole = async (settings: RoleEditorSettings): Promise<RoleReviewResult> => {
    setRoleModal({ visible: true, state: 'reviewing' });
    const result = await reviewRoleSettings(settings, {
      isCreate,
      // Remove the refused words from the current settings, not from the settings that were
      // reviewed. The form may have changed since the review began, for example because of a new
      // avatar.
      onWordsRemoved: (words) => setSettingsFromUser((now) => stripHints(now, words)),
    });
    if (result.approved || 'networkError' in result) {
      closeRoleModal();
    } else {
      const { failReason } = result;
      const failedFields = failReason === 'words' ? result.failedFields : undefined;
      setRoleModal({ visible: true, state: 'failed', failReason, failedFields });
    }
    return result;
  };

  // A ref, because React runs effects twice in development, but the review costs a request.
  const hasReviewedOnOpen = useRef(false);
  const reviewOpenedRole = useEffectEvent(() => {
    if (!needOptimize || hasReviewedOnOpen.current) return;
    hasReviewedOnOpen.current = true;
    void reviewRole(initialSettings);
  });
  useEffect(() => {
    reviewOpenedRole();
  }, []);

  return { roleModal, closeRoleModal, reviewRole };
}

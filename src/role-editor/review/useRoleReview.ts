import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { stripHints, type RoleEditorSettings } from '../rules';
import { reviewRoleSettings, type RoleReviewResult } from './reviewRoleSettings';

/**
 * The sheet that opens while the server reviews a role. After a refusal, the sheet shows what the
 * user must change.
 */
export interface RoleReviewModalState {
  /**
   * Whether the sheet is open. The fields below stay unchanged when the sheet closes, so that their
   * text is visible during the closing animation.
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
  /**
   * A route parameter. If it is set, the server checks the role's texts as soon as the form opens,
   * so that the user sees what to change.
   */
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
  const [roleModal, setRoleModal] = useState<RoleReviewModalState>({
    visible: false,
    state: 'reviewing',
  });
  const closeRoleModal = () => setRoleModal((modal) => ({ ...modal, visible: false }));

  /**
   * Reviews the role's texts. A sheet shows the progress and, if the role is refused, the reason.
   * Never rejects.
   */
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

  // Prevents a second, needless request in development, where React runs effects twice.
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

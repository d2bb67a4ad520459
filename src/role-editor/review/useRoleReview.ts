import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { stripHints, type RoleEditorSettings } from '../rules';
import { reviewRoleSettings, type RoleReviewResult } from './reviewRoleSettings';

/** What the review's sheet shows. */
export interface RoleReviewSheetState {
  visible: boolean;
  state: 'reviewing' | 'failed';
  failReason?: 'words' | 'ai';
  /** Translated names of the fields that the user must change. */
  failedFields?: string[];
}

interface RoleReviewOptions {
  /** The role's settings when the form opens. */
  initialSettings: RoleEditorSettings;
  /** If set, the role is reviewed as soon as the form opens. */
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
      // Remove the words from the current settings. The form may have changed since the review
      // began, for example because of a new avatar.
      onWordsRemoved: (words) => setSettingsFromUser((now) => stripHints(now, words)),
    });
    if (result.approved || 'networkError' in result) {
      closeRoleModal();
    } else {
      const failedFields = result.failReason === 'words' ? result.failedFields : undefined;
      const { failReason } = result;
      setRoleModal({ visible: true, state: 'failed', failReason, failedFields });
    }
    return result;
  };

  const isOpeningReviewed = useRef(false);
  const reviewOpenedRole = useEffectEvent(() => {
    if (!needOptimize || isOpeningReviewed.current) return;
    isOpeningReviewed.current = true;
    void reviewRole(initialSettings);
  });
  useEffect(() => {
    reviewOpenedRole();
  }, []);

  return { roleModal, closeRoleModal, reviewRole };
}

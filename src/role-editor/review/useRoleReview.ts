import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import { stripHints, type RoleEditorSettings } from '../rules';
import {
  reviewRoleSettings,
  type RoleReviewRejection,
  type RoleReviewResult,
} from './reviewRoleSettings';

/**
 * The sheet that opens while the server reviews a role. After a refusal, the sheet shows what the
 * user must change.
 */
export interface RoleReviewModalState {
  visible: boolean;
  /**
   * Why the role is refused. Undefined during the review. Stays unchanged when the sheet closes, so
   * that its text is visible during the closing animation.
   */
  refusal?: RoleReviewRejection;
}

interface RoleReviewOptions {
  /** The role's settings when the form opens. */
  initialSettings: RoleEditorSettings;
  /**
   * Whether the server checks the role's texts as soon as the form opens, so that the user sees what
   * to change.
   */
  needOptimize: boolean;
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
  const [roleModal, setRoleModal] = useState<RoleReviewModalState>({ visible: false });
  const closeRoleModal = () => setRoleModal((modal) => ({ ...modal, visible: false }));

  /**
   * Reviews the role's texts. A sheet shows the progress and, if the role is refused, the reason.
   * The user cannot close the sheet during the review, so only one review runs at a time. Never
   * rejects.
   */
  const reviewRole = async (settings: RoleEditorSettings): Promise<RoleReviewResult> => {
    sensorTrack.updateCreateRoleSessionId();
    setRoleModal({ visible: true });
    const result = await reviewRoleSettings(settings, {
      isCreate,
      // Remove the words from the current settings, not from the settings that were reviewed. The
      // form may have changed since the review began, for example because of a new avatar.
      removeWordsFromForm: (words) => setSettingsFromUser((now) => stripHints(now, words)),
    });
    const isRefused = 'failReason' in result;
    if (isRefused) setRoleModal({ visible: true, refusal: result });
    else closeRoleModal();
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

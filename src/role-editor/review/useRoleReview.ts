import { useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import type { RoleEditorSettings } from '../rules';
import {
  reviewRoleSettings,
  type RoleReviewOptions,
  type RoleReviewRefusal,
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
  refusal?: RoleReviewRefusal;
}

/**
 * Asks the server to review a role's texts, and holds the state of the sheet that shows the
 * progress and the result.
 */
export function useRoleReview(options: RoleReviewOptions) {
  const [roleModal, setRoleModal] = useState<RoleReviewModalState>({ visible: false });

  /** Never rejects. */
  const reviewRole = async (settings: RoleEditorSettings): Promise<RoleReviewResult> => {
    sensorTrack.updateCreateRoleSessionId();
    setRoleModal({ visible: true });
    const result = await reviewRoleSettings(settings, options);
    const refusal = result.approved || 'networkError' in result ? undefined : result;
    setRoleModal({ visible: refusal !== undefined, refusal });
    return result;
  };

  /**
   * Does nothing during a review: the sheet covers the form, so that the user can neither edit the
   * role nor start another review.
   */
  const closeRoleModal = () =>
    setRoleModal((modal) => (modal.refusal ? { ...modal, visible: false } : modal));

  return { roleModal, closeRoleModal, reviewRole };
}

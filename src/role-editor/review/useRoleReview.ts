import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import {
  FIELD_LABELS,
  hitFields,
  stripHints,
  type ReviewedField,
  type RoleEditorSettings,
} from '../rules';
import { reviewRoleSettings, type RoleReviewResult } from './reviewRoleSettings';

export interface RoleModal {
  visible: boolean;
  state: 'reviewing' | 'failed';
  failReason?: 'words' | 'ai';
  hint?: string[];
  /** Labels of the fields to change. */
  failedFields?: string[];
}

interface ReviewedForm {
  /** The record as it is at that moment. */
  getSettings: () => RoleEditorSettings;
  setSettingsFromUser: (update: (settings: RoleEditorSettings) => RoleEditorSettings) => void;
  isCreate: boolean;
  /** Whether to review the role as soon as the form opens. */
  needOptimize?: string;
}

/** The review of a role's texts, and the sheet that tells the user of it. */
export function useRoleReview({
  getSettings,
  setSettingsFromUser,
  isCreate,
  needOptimize,
}: ReviewedForm) {
  const { t } = useTranslation();
  const [roleModal, setRoleModal] = useState<RoleModal>({ visible: false, state: 'reviewing' });

  const run = async (namesFields: boolean): Promise<RoleReviewResult> => {
    setRoleModal({ visible: true, state: 'reviewing' });
    const settings = getSettings();
    const result = await reviewRoleSettings(settings, {
      isCreate,
      // The form may have got a new avatar since the review began.
      onClean: (words) => setSettingsFromUser((now) => stripHints(now, words)),
    });
    if (result.approved || result.networkError) {
      setRoleModal((modal) => ({ ...modal, visible: false }));
      return result;
    }
    const { failReason, hint, failedFields } = result;
    const labels = Object.fromEntries(
      Object.entries(FIELD_LABELS).map(([field, label]) => [field, t(label)]),
    ) as Record<ReviewedField, string>;
    const found = namesFields ? hitFields(settings, hint, labels) : undefined;
    setRoleModal({
      visible: true,
      state: 'failed',
      failReason,
      hint,
      failedFields: failedFields ?? found,
    });
    return result;
  };

  const isOpeningReviewed = useRef(false);
  const reviewOpening = useEffectEvent(() => {
    if (!needOptimize || isOpeningReviewed.current) return;
    isOpeningReviewed.current = true;
    void run(false);
  });
  useEffect(() => reviewOpening(), []);

  return { roleModal, setRoleModal, reviewBeforeSave: () => run(true) };
}

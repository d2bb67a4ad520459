import { trackDeleteWords } from '@/ai';
import { tellOnce } from '@/core/api';
import { i18n } from '@/core/i18n';
import { checkText, reviewContent } from '@/core/moderation';
import { hasSensitive, roleContent, stripHints, type RoleEditorSettings } from '../rules';

export type RoleReviewResult =
  | { approved: true; settings: RoleEditorSettings }
  | {
      approved: false;
      failReason?: 'words' | 'ai';
      /** The words that were objected to. */
      hint?: string[];
      failedFields?: string[];
      networkError?: boolean;
    };

interface Review {
  isCreate: boolean;
  /** Hears which words are to leave the form, while the review goes on. */
  onClean: (words: string[]) => void;
}

const refuseName = (hint: string[]): RoleReviewResult => ({
  approved: false,
  failReason: 'words',
  hint,
  failedFields: [i18n.t('昵称')],
});

async function review(
  settings: RoleEditorSettings,
  { isCreate, onClean }: Review,
): Promise<RoleReviewResult> {
  const name = await checkText(settings.name, 'NICKNAME_INPUT');
  if (!name.isApproved) return refuseName(name.hint);

  let reviewed = settings;
  const { isApproved, hint } = await checkText(roleContent(settings), 'PERSONA_INPUT');
  // A refusal that names no words leaves the decision to the next check.
  if (!isApproved && hint?.length) {
    if (hasSensitive(settings.name, hint)) return refuseName(hint);
    reviewed = stripHints(settings, hint);
    onClean(hint);
    trackDeleteWords(hint, isCreate);
  }

  const content = await reviewContent(roleContent(reviewed), 'role');
  return content.isApproved
    ? { approved: true, settings: reviewed }
    : { approved: false, failReason: 'ai' };
}

/** Has a role's texts judged, and takes out what is objected to where that can be done. */
export async function reviewRoleSettings(
  settings: RoleEditorSettings,
  options: Review,
): Promise<RoleReviewResult> {
  try {
    return await review(settings, options);
  } catch (error) {
    tellOnce(error, i18n.t('请稍后重试'));
    return { approved: false, networkError: true };
  }
}

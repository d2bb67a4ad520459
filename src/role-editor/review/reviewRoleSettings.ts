import { trackDeleteWords } from '@/ai';
import { showErrorToast } from '@/core/api';
import { i18n } from '@/core/i18n';
import { checkText, reviewContent } from '@/core/moderation';
import { hasSensitive, roleContent, stripHints, type RoleEditorSettings } from '../rules';

export type RoleReviewRefusal =
  /**
   * The role's name contains refused words. The app removes such words from other texts, but only
   * the user may change the name. `failedFields` contains the translated label of the name field.
   */
  | { approved: false; failReason: 'words'; failedFields: [string] }
  /** The AI has reviewed the whole role and refused it. */
  | { approved: false; failReason: 'ai' };

export type RoleReviewResult =
  /**
   * The role is approved. Refused words have been removed from `settings`, so required texts may now
   * be empty. `saveRole` checks this.
   */
  | { approved: true; settings: RoleEditorSettings }
  | RoleReviewRefusal
  /** A request has failed. The user has already seen an error toast. */
  | { approved: false; networkError: true };

export interface RoleReviewOptions {
  isCreate: boolean;
  /**
   * Removes refused words from the texts in the form. Called before the review of the whole role, so
   * the words stay removed even if that review refuses the role or fails.
   */
  removeWordsFromForm: (words: string[]) => void;
}

const createNameRefusal = (): RoleReviewRefusal => ({
  approved: false,
  failReason: 'words',
  failedFields: [i18n.t('昵称')],
});

async function reviewNameAndTexts(
  settings: RoleEditorSettings,
  { isCreate, removeWordsFromForm }: RoleReviewOptions,
): Promise<RoleReviewResult> {
  const nameCheck = await checkText(settings.name, 'NICKNAME_INPUT');
  if (!nameCheck.isApproved) return createNameRefusal();

  const textCheck = await checkText(roleContent(settings), 'PERSONA_INPUT');
  // If the server refuses the texts without naming any words, leave the decision to the review of
  // the whole role below.
  const refusedWords = textCheck.isApproved ? [] : (textCheck.hint ?? []);
  if (hasSensitive(settings.name, refusedWords)) return createNameRefusal();
  if (refusedWords.length > 0) {
    removeWordsFromForm(refusedWords);
    trackDeleteWords(refusedWords, isCreate);
  }

  const cleanSettings = stripHints(settings, refusedWords);
  const roleReview = await reviewContent(roleContent(cleanSettings), 'role');
  return roleReview.isApproved
    ? { approved: true, settings: cleanSettings }
    : { approved: false, failReason: 'ai' };
}

/**
 * Asks the server to review a role's texts. Removes refused words, except from the name. Never
 * rejects: shows an error toast if a request fails.
 */
export async function reviewRoleSettings(
  settings: RoleEditorSettings,
  options: RoleReviewOptions,
): Promise<RoleReviewResult> {
  try {
    return await reviewNameAndTexts(settings, options);
  } catch (error) {
    showErrorToast(error, i18n.t('请稍后重试'));
    return { approved: false, networkError: true };
  }
}

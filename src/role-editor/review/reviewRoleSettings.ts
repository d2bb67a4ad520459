import { trackDeleteWords } from '@/ai';
import { showErrorToast } from '@/core/api';
import { i18n } from '@/core/i18n';
import { checkText, reviewContent } from '@/core/moderation';
import { hasSensitive, roleContent, stripHints, type RoleEditorSettings } from '../rules';

export type RoleReviewResult =
  /** The role is approved. Refused words have been removed from `settings`. */
  | { approved: true; settings: RoleEditorSettings }
  /**
   * The role's name contains refused words, which `hint` lists. The app removes such words from
   * other texts, but only the user may change the name. `failedFields` are the translated names of
   * the fields to change.
   */
  | { approved: false; failReason: 'words'; hint: string[]; failedFields: string[] }
  /** The role as a whole is refused. */
  | { approved: false; failReason: 'ai' }
  /** A request has failed. The user has already seen an error toast. */
  | { approved: false; networkError: true };

interface RoleTextReviewOptions {
  isCreate: boolean;
  /** Called with the refused words when they have been removed from the role's texts. */
  onWordsRemoved: (words: string[]) => void;
}

const createNameRefusal = (refusedWords: string[]): RoleReviewResult => ({
  approved: false,
  failReason: 'words',
  hint: refusedWords,
  failedFields: [i18n.t('昵称')],
});

async function reviewNameAndTexts(
  settings: RoleEditorSettings,
  { isCreate, onWordsRemoved }: RoleTextReviewOptions,
): Promise<RoleReviewResult> {
  const name = await checkText(settings.name, 'NICKNAME_INPUT');
  if (!name.isApproved) return createNameRefusal(name.hint);

  let reviewed = settings;
  const texts = await checkText(roleContent(settings), 'PERSONA_INPUT');
  const refusedWords = texts.isApproved ? [] : (texts.hint ?? []);
  // If the server has refused the texts without naming any words, leave the decision to the review
  // of the whole role below.
  if (refusedWords.length > 0) {
    if (hasSensitive(settings.name, refusedWords)) return createNameRefusal(refusedWords);
    reviewed = stripHints(settings, refusedWords);
    onWordsRemoved(refusedWords);
    trackDeleteWords(refusedWords, isCreate);
  }

  const content = await reviewContent(roleContent(reviewed), 'role');
  return content.isApproved
    ? { approved: true, settings: reviewed }
    : { approved: false, failReason: 'ai' };
}

/**
 * Asks the server to review a role's texts. Removes refused words, except from the name. Never
 * rejects: shows an error toast if a request fails.
 */
export async function reviewRoleSettings(
  settings: RoleEditorSettings,
  options: RoleTextReviewOptions,
): Promise<RoleReviewResult> {
  try {
    return await reviewNameAndTexts(settings, options);
  } catch (error) {
    showErrorToast(error, i18n.t('请稍后重试'));
    return { approved: false, networkError: true };
  }
}

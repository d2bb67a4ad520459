import { trackDeleteWords } from '@/ai';
import { showErrorToast } from '@/core/api';
import { i18n } from '@/core/i18n';
import { checkText, reviewContent } from '@/core/moderation';
import { hasSensitive, roleContent, stripHints, type RoleEditorSettings } from '../rules';

export type RoleReviewResult =
  | { approved: true; settings: RoleEditorSettings }
  /** The name is refused, and the user must change it. `hint`: the refused words. */
  | { approved: false; failReason: 'words'; hint: string[]; failedFields: string[] }
  /** The role as a whole is refused. */
  | { approved: false; failReason: 'ai' }
  /** The review itself has failed, which the user was told. */
  | { approved: false; networkError: true };

interface ReviewOptions {
  isCreate: boolean;
  /** Called with the words that the review has removed from the texts, before it ends. */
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
  { isCreate, onClean }: ReviewOptions,
): Promise<RoleReviewResult> {
  const name = await checkText(settings.name, 'NICKNAME_INPUT');
  if (!name.isApproved) return refuseName(name.hint);

  let reviewed = settings;
  const { isApproved, hint } = await checkText(roleContent(settings), 'PERSONA_INPUT');
  // A refusal without words cannot be corrected here, so the content review decides.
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

/** Has the server review a role's texts. Refused words are removed, except from the name. */
export async function reviewRoleSettings(
  settings: RoleEditorSettings,
  options: ReviewOptions,
): Promise<RoleReviewResult> {
  try {
    return await review(settings, options);
  } catch (error) {
    showErrorToast(error, i18n.t('请稍后重试'));
    return { approved: false, networkError: true };
  }
}

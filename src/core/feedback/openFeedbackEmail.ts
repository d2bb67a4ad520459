import { router } from 'expo-router';
import { i18n } from '../i18n';
import { prepareFeedbackUrl } from './feedbackUrl';

/**
 * Opens the feedback page in the app, with the user signed in. Despite its name, it opens no
 * e-mail. Never rejects.
 */
export async function openFeedbackEmail({ tag }: { tag?: string } = {}): Promise<void> {
  const url = prepareFeedbackUrl(tag);
  router.push({ pathname: '/webview', params: { url, title: i18n.t('反馈') } });
}

import { router } from 'expo-router';
import { i18n } from '../i18n';
import { getFeedbackUrl } from './feedbackUrl';

/** Opens the feedback page in the app, with the user signed in. Never rejects. */
export async function openFeedbackPage({ tag }: { tag?: string } = {}): Promise<void> {
  router.push({
    pathname: '/webview',
    params: { url: getFeedbackUrl(tag), title: i18n.t('反馈') },
  });
}

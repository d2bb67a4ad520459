import { router } from 'expo-router';
import { i18n } from '../i18n';
import { createFeedbackAddress } from './feedbackAddress';

/** Opens the maker's feedback page in the app, with the user signed in there. */
export async function openFeedbackEmail({ tag }: { tag?: string } = {}): Promise<void> {
  const url = createFeedbackAddress(tag);
  router.push({ pathname: '/webview', params: { url, title: i18n.t('反馈') } });
}

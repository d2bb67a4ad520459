import { reloadAppAsync } from 'expo';
import { Linking } from 'react-native';
import { i18n } from '@/core/i18n';
import { isWeb } from '@/platform/device';
import { MODAL_TOAST_PROVIDER_KEY, toast } from '@/platform/toast';

/** Whether the link leads to this web app. Reloading the page then updates the app. */
const isLinkToThisApp = (link: string): boolean =>
  isWeb && new URL(link, location.href).origin === location.origin;

/** Browsers cannot open the links of app stores, such as `itms-apps:`. */
const canOpenLink = (link: string): boolean => !isWeb || /^https?:/i.test(link);

/**
 * Opens the app store or web page with the newest version, or reloads the web app. Never rejects:
 * shows a toast if the link cannot be opened.
 */
export async function openUpdateLink(link: string): Promise<void> {
  try {
    if (isLinkToThisApp(link)) await reloadAppAsync('The user wants the newest version');
    else if (canOpenLink(link)) await Linking.openURL(link);
    else throw new Error('A browser cannot open this link');
  } catch {
    toast.error(i18n.t('打开链接失败'), { providerKey: MODAL_TOAST_PROVIDER_KEY });
  }
}

import { reloadAppAsync } from 'expo';
import { Linking } from 'react-native';
import { i18n } from '@/core/i18n';
import { isWeb } from '@/platform/device';
import { MODAL_TOAST, toast } from '@/platform/toast';

/** A page is as new as its server, so that the way to a newer one is to load it again. */
const isOwnPage = (link: string): boolean =>
  isWeb && new URL(link, location.href).origin === location.origin;

/** Only phones have a store to open. */
const canOpen = (link: string): boolean => !isWeb || /^https?:/i.test(link);

/** Leads to where the newest version is to be had. */
export async function openUpdateLink(link: string): Promise<void> {
  try {
    if (isOwnPage(link)) await reloadAppAsync('The user wants the newest version');
    else if (canOpen(link)) await Linking.openURL(link);
    else throw new Error('A browser cannot open this link');
  } catch {
    toast.error(i18n.t('打开链接失败'), { providerKey: MODAL_TOAST });
  }
}

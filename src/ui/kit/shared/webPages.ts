import { router } from 'expo-router';
import { i18n } from '@/core/i18n';
import { settings } from '@/platform/settings';
import { toast } from '@/platform/toast';

/** Returns the language for the URLs of the content site, which has no Indonesian pages. */
function getPageLanguage(): string {
  const language = i18n.language?.toLowerCase() || 'en';
  return language.startsWith('id') || language === 'ind' ? 'en' : language;
}

const LEGAL_PAGES = {
  privacy: { title: '隐私政策', getUrl: () => `${settings.siteUrl}/privacy` },
  agreement: { title: '用户协议', getUrl: () => `${settings.siteUrl}/terms` },
  charge: {
    title: '充值服务协议',
    getUrl: () => `${settings.contentSiteUrl}/payment-agreement-${getPageLanguage()}`,
  },
};

export type LegalPage = keyof typeof LEGAL_PAGES;

const openWebViewScreen = (url: string, title: string) =>
  router.push({ pathname: '/webview', params: { url, title } });

/** Opens one of the app's own legal pages. */
export function openWebView(page: LegalPage): void {
  const { title, getUrl } = LEGAL_PAGES[page];
  openWebViewScreen(getUrl(), i18n.t(title));
}

export const isWebUrl = (url: string): boolean => /^https?:\/\//i.test(url);

/**
 * Opens a link in the app. Links come from messages and servers, so only URLs of web pages are
 * accepted.
 */
export function openLink(url: string, title: string): void {
  if (isWebUrl(url)) openWebViewScreen(url, title);
  else toast.error(i18n.t('打开链接失败'));
}

import type { AppLanguage } from '@/core/i18n';
import type { AppVersionInfo } from '@/core/remote-config';

/**
 * The default texts about a required update, if the remote configuration has none. They are not in
 * the dictionaries, because the dictionaries may not be loaded yet.
 */
export const FORCED_UPDATE_TEXTS: Record<AppLanguage, Omit<AppVersionInfo, 'link'>> = {
  'zh-TW': {
    title: '當前版本無法正常使用',
    content:
      '你當前使用的Ombrin版本已不受支持，請前往應用商店升級到最新版本使用，如果不升級，將無法繼續使用，感謝你對Ombrin的支持',
  },
  en: {
    title: 'Current Version No Longer Supported',
    content:
      'The version of Ombrin you are using is no longer supported. Please upgrade to the latest version from the app store. Without upgrading, you will not be able to continue using the app. Thank you for your support.',
  },
  ind: {
    title: 'Versi ini tidak lagi didukung',
    content:
      'Versi Ombrin Anda tidak lagi didukung. Harap perbarui ke versi terbaru di app store untuk melanjutkan. Terima kasih atas dukungan Anda terhadap Ombrin.',
  },
  ja: {
    title: '現在のバージョンはご利用いただけません',
    content:
      'ご利用のOmbrinのバージョンはサポートを終了しました。ストアから最新バージョンにアップグレードしてください。アップグレードしない場合、ご利用いただけなくなります。ご協力ありがとうございます。',
  },
  ko: {
    title: '현재 버전을 사용할 수 없습니다',
    content:
      '사용 중인 Ombrin 버전은 더 이상 지원되지 않습니다. 앱스토어에서 최신 버전으로 업그레이드하세요. 업그레이드하지 않으면 계속 사용할 수 없습니다. Ombrin를 지원해 주셔서 감사합니다.',
  },
};

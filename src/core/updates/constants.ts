import { settings } from '@/platform/settings';

export const HOT_UPDATER_UPDATE_STRATEGY = 'fingerprint';
/** The update channel of released apps. Only apps on this channel install updates automatically. */
export const HOT_UPDATER_PRODUCTION_CHANNEL = 'production';
/** Whether the app downloads and installs updates of its JavaScript bundle. */
export const IS_HOT_UPDATER_ENABLED = true;
export const HOT_UPDATER_BASE_URL = settings.updatesUrl;

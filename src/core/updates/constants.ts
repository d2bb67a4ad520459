import { settings } from '@/platform/settings';

export const HOT_UPDATER_UPDATE_STRATEGY = 'fingerprint';
/** The only channel on which updates come by themselves. */
export const HOT_UPDATER_PRODUCTION_CHANNEL = 'production';
/** A development build runs the bundle of its own server. */
export const IS_HOT_UPDATER_ENABLED = !__DEV__;
export const HOT_UPDATER_BASE_URL = settings.updatesUrl;

import { settings } from '@/platform/settings';

export const HOT_UPDATER_UPDATE_STRATEGY = 'fingerprint';
/** The only channel with automatic updates. */
export const HOT_UPDATER_PRODUCTION_CHANNEL = 'production';
/** Turns all updates on or off. */
export const IS_HOT_UPDATER_ENABLED = true;
export const HOT_UPDATER_BASE_URL = settings.updatesUrl;

import { settings } from '@/platform/settings';

export const HOT_UPDATER_UPDATE_STRATEGY = 'fingerprint';
/** The only channel on which updates come by themselves. */
export const HOT_UPDATER_PRODUCTION_CHANNEL = 'production';
/** The one switch for all updates. */
export const IS_HOT_UPDATER_ENABLED = true;
export const HOT_UPDATER_BASE_URL = settings.updatesUrl;

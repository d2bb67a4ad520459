import { getServerTime } from '@/core/api/serverTime';
import type { AppLanguage } from '@/core/i18n';
import { isStrictDateTime } from '@/core/i18n/timeLabels';
import {
  getDefaultSocialPostRewardTexts,
  type SocialPostRewardTextsByLanguage,
} from './builtInActivity';

/**
 * Returns the texts of the panel that offers Pirra (the app's currency) for posts about the app.
 * Wherever the remote configuration has no text for the current time, or is not loaded yet, uses the
 * built-in text.
 */
export function chooseSocialPostRewardTexts(
  configured: SocialPostRewardTextsByLanguage | undefined,
  language: AppLanguage,
  primary: string,
) {
  const builtIn = getDefaultSocialPostRewardTexts(language, primary);
  const candidate = configured?.[language];
  if (!candidate?.show) return builtIn;
  const start = isStrictDateTime(candidate.startTime);
  const end = isStrictDateTime(candidate.endTime);
  const now = new Date(getServerTime());
  if (!start || !end || now < start || now > end) return builtIn;
  const getText = (name: 'title' | 'content' | 'btnText' | 'trackId') =>
    candidate[name]?.trim() || builtIn[name];
  return {
    ...builtIn,
    title: getText('title'),
    content: getText('content'),
    btnText: getText('btnText'),
    trackId: getText('trackId'),
  };
}

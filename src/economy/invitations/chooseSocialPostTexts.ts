import { getServerTime } from '@/core/api/serverTime';
import type { AppLanguage } from '@/core/i18n';
import { isStrictDateTime } from '@/core/i18n/timeLabels';
import { getBuiltInSocialPostTexts, type IncentiveActivitiesByLanguage } from './builtInActivity';

/**
 * Chooses the texts of the panel that offers Pirra (the app's currency) for posts about the app.
 * Uses the remote configuration between its start and end times, and the built-in texts at all
 * other times. Built-in texts also replace configured texts that are blank.
 */
export function chooseSocialPostTexts(
  configured: IncentiveActivitiesByLanguage | undefined,
  language: AppLanguage,
  primary: string,
) {
  const builtIn = getBuiltInSocialPostTexts(language, primary);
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

import { getServerTime } from '@/core/api/serverTime';
import type { AppLanguage } from '@/core/i18n';
import { isStrictDateTime } from '@/core/i18n/timeLabels';
import { getBuiltInActivity, type IncentiveActivities } from './builtInActivity';

const TEXTS = ['title', 'content', 'btnText', 'trackId'] as const;

/** What the panel says now: the configured words while their time runs, else the built-in ones. */
export function chooseActivity(
  configured: IncentiveActivities | undefined,
  language: AppLanguage,
  primary: string,
) {
  const builtIn = getBuiltInActivity(language, primary);
  const candidate = configured?.[language];
  if (!candidate?.show) return builtIn;
  const [start, end] = [candidate.startTime, candidate.endTime].map((text) =>
    isStrictDateTime(text),
  );
  const now = new Date(getServerTime());
  if (!start || !end || now < start || now > end) return builtIn;
  const texts = TEXTS.map((name) => [name, candidate[name]?.trim() || builtIn[name]]);
  return {
    ...builtIn,
    ...(Object.fromEntries(texts) as Pick<typeof builtIn, (typeof TEXTS)[number]>),
  };
}

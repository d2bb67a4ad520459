import { toObjectOrEmpty } from '@/core/app';
import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';
import { showFailureReason } from '../showFailureReason';

const getResponseBody = (failure: unknown): unknown =>
  toObjectOrEmpty(toObjectOrEmpty(failure).response).data;

function readStringField(value: unknown, name: string): string | undefined {
  const text = toObjectOrEmpty(value)[name];
  return typeof text === 'string' ? text.trim() || undefined : undefined;
}

/**
 * Returns the error text for a failed check-in: the text from the server or, if there is none, the
 * message of the error.
 */
export function getCheckinErrorToast(failure: unknown): string | undefined {
  const body = getResponseBody(failure);
  return (
    readStringField(body, 'toast') ??
    readStringField(failure, 'toast') ??
    readStringField(body, 'message') ??
    readStringField(failure, 'message')
  );
}

/** The HTTP statuses for which the caller, not the API client, shows that a check-in has failed. */
export const CHECKIN_STATUSES_WITHOUT_TOAST = [400, 429];

export function isCheckinApiToastHidden(failure: unknown): boolean {
  const { status } = toObjectOrEmpty(toObjectOrEmpty(failure).response);
  return CHECKIN_STATUSES_WITHOUT_TOAST.some((hidden) => hidden === status);
}

const CAMPAIGN_ENDED_ERROR_KEYWORDS = [
  'ended',
  '已结束',
  'notinparticipation',
  'participationwindow',
  'campaignend',
];

/**
 * Returns whether a check-in failed because the campaign is over. The server uses different texts
 * and codes for this.
 */
export function isCheckinEndedError(failure: unknown): boolean {
  const words = [failure, getResponseBody(failure)].flatMap((source) => {
    if (typeof source === 'string') return [source];
    const { message, toast, code, error } = toObjectOrEmpty(source);
    return [message, toast, code, error];
  });
  const text = words.filter(Boolean).join(' ').toLowerCase();
  return CAMPAIGN_ENDED_ERROR_KEYWORDS.some((marker) => text.includes(marker));
}

/** Shows why the user could not check in to the campaign. */
export function showCampaignCheckInFailure(error: unknown): void {
  if (isCheckinEndedError(error)) {
    toast.error(i18n.t('很遺憾，本活動已結束'), { id: 'mid-autumn-checkin-ended' });
    return;
  }
  const reason = getCheckinErrorToast(error);
  if (reason && !isCheckinApiToastHidden(error)) {
    showFailureReason(error);
    return;
  }
  const text = reason ?? '签到失败，请稍后重试';
  toast.error(i18n.t(text, { defaultValue: text }), { id: 'mid-autumn-checkin-failed' });
}

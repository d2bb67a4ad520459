import { toObjectOrEmpty } from '@/core/app';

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

/**
 * Whether the API client has hidden its error toast for a failed check-in. In this case, the caller
 * must show the error. Check-ins use `hideError`, which hides the toasts for the HTTP statuses 400
 * and 429.
 */
export function isCheckinApiToastHidden(failure: unknown): boolean {
  const { status } = toObjectOrEmpty(toObjectOrEmpty(failure).response);
  return status === 400 || status === 429;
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

export type CheckinFailure =
  | { kind: 'campaignEnded' }
  /** The server has rejected the check-in. `reason` is the server's text for the user. */
  | { kind: 'rejected'; reason: string }
  /** The connection or the server has failed. */
  | { kind: 'unavailable' }
  /** The error contains no text at all. */
  | { kind: 'unknown' };

export function classifyCheckinFailure(failure: unknown): CheckinFailure {
  if (isCheckinEndedError(failure)) return { kind: 'campaignEnded' };
  const errorText = getCheckinErrorToast(failure);
  if (!errorText) return { kind: 'unknown' };
  return isCheckinApiToastHidden(failure)
    ? { kind: 'rejected', reason: errorText }
    : { kind: 'unavailable' };
}

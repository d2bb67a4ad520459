import { toRecord } from '@/core/app';

const getResponseBody = (failure: unknown): unknown => toRecord(toRecord(failure).response).data;

function readStringField(value: unknown, name: string): string | undefined {
  const text = toRecord(value)[name];
  return typeof text === 'string' ? text.trim() || undefined : undefined;
}

/** Returns the server's text about a failed check-in, or else the message of the error. */
export function getCheckinErrorToast(failure: unknown): string | undefined {
  const body = getResponseBody(failure);
  return (
    readStringField(body, 'toast') ??
    readStringField(failure, 'toast') ??
    readStringField(body, 'message') ??
    readStringField(failure, 'message')
  );
}

/** Returns whether the API client shows no toast about this failure, so that the caller has to. */
export function isCheckinApiToastHidden(failure: unknown): boolean {
  const { status } = toRecord(toRecord(failure).response);
  return status === 400 || status === 429;
}

const ENDED_MARKERS = [
  'ended',
  '已结束',
  'notinparticipation',
  'participationwindow',
  'campaignend',
];

/**
 * Returns whether a check-in failed because the campaign is over. Knows all forms in which the
 * server reports this.
 */
export function isCheckinEndedError(failure: unknown): boolean {
  const words = [failure, getResponseBody(failure)].flatMap((source) => {
    if (typeof source === 'string') return [source];
    const { message, toast, code, error } = toRecord(source);
    return [message, toast, code, error];
  });
  const text = words.filter(Boolean).join(' ').toLowerCase();
  return ENDED_MARKERS.some((marker) => text.includes(marker));
}

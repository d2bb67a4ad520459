import { toRecord } from '@/core/app';

const bodyOf = (failure: unknown): unknown => toRecord(toRecord(failure).response).data;

function readStringField(value: unknown, name: string): string | undefined {
  const text = toRecord(value)[name];
  return typeof text === 'string' ? text.trim() || undefined : undefined;
}

/** Returns the server's text about a failed check-in, or else the message of the error. */
export function getCheckinErrorToast(failure: unknown): string | undefined {
  const body = bodyOf(failure);
  return (
    readStringField(body, 'toast') ??
    readStringField(failure, 'toast') ??
    readStringField(body, 'message') ??
    readStringField(failure, 'message')
  );
}

/** Returns whether the API client shows no toast about this failure, so that the caller has to. */
export const isCheckinApiToastHidden = (failure: unknown): boolean =>
  [400, 429].includes(toRecord(toRecord(failure).response).status as number);

const SIGNS = ['ended', '已结束', 'notinparticipation', 'participationwindow', 'campaignend'];

/**
 * Returns whether a check-in failed because the campaign is over. Knows all forms in which the
 * server reports this.
 */
export function isCheckinEndedError(failure: unknown): boolean {
  const words = [failure, bodyOf(failure)].flatMap((source) => {
    if (typeof source === 'string') return [source];
    const { message, toast, code, error } = toRecord(source);
    return [message, toast, code, error];
  });
  const text = words.filter(Boolean).join(' ').toLowerCase();
  return SIGNS.some((sign) => text.includes(sign));
}

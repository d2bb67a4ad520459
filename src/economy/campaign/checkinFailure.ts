import { toFields } from '@/core/app';

const bodyOf = (failure: unknown): unknown => toFields(toFields(failure).response).data;

function readStringField(value: unknown, name: string): string | undefined {
  const text = toFields(value)[name];
  return typeof text === 'string' ? text.trim() || undefined : undefined;
}

/** The best words for the user that a failed check-in brings. */
export function getCheckinErrorToast(failure: unknown): string | undefined {
  const body = bodyOf(failure);
  return (
    readStringField(body, 'toast') ??
    readStringField(failure, 'toast') ??
    readStringField(body, 'message') ??
    readStringField(failure, 'message')
  );
}

/** Whether the API client has left it to the caller to tell the user. */
export const isCheckinApiToastHidden = (failure: unknown): boolean =>
  [400, 429].includes(toFields(toFields(failure).response).status as number);

const SIGNS = ['ended', '已结束', 'notinparticipation', 'participationwindow', 'campaignend'];

/** Whether a check-in failed because the campaign is over, in whatever form the server says so. */
export function isCheckinEndedError(failure: unknown): boolean {
  const words = [failure, bodyOf(failure)].flatMap((source) => {
    if (typeof source === 'string') return [source];
    const { message, toast, code, error } = toFields(source);
    return [message, toast, code, error];
  });
  const text = words.filter(Boolean).join(' ').toLowerCase();
  return SIGNS.some((sign) => text.includes(sign));
}

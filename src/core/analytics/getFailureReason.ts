/** Returns the text that analytics records as the reason for a failure. */
export function getFailureReason(failure: unknown): string {
  if (failure instanceof Error && failure.message) return failure.message;
  if (typeof failure === 'string' && failure) return failure;
  const text = JSON.stringify(failure);
  return !text || text === '{}' || text === '""' ? 'unknown' : text;
}

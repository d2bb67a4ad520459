/** Why something failed, as analytics reports it. */
export function describeFailure(failure: unknown): string {
  if (failure instanceof Error && failure.message) return failure.message;
  if (typeof failure === 'string' && failure) return failure;
  const text = JSON.stringify(failure);
  return !text || text === '{}' || text === '""' ? 'unknown' : text;
}

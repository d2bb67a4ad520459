/**
 * Gives the browser time to write a new refresh token to the disk. Using this token makes the
 * previous one invalid, so a crash that lost the new token would sign the user out.
 */
const DELAY_BEFORE_USING_NEW_REFRESH_TOKEN_MS = 30_000;

/** The newest refresh token that this tab has received, and the time at which it was received. */
let newestToken = { refreshToken: '', receivedAt: 0 };

/** Call this when a token refresh, in this or another tab, has returned a new refresh token. */
export function recordNewRefreshToken(refreshToken: string): void {
  newestToken = { refreshToken, receivedAt: Date.now() };
}

/** Whether a refresh token is so new that the browser may not have written it to the disk yet. */
export function isRefreshTokenTooNewToUse(refreshToken: string): boolean {
  // Use the absolute value, because the age is negative if the device's clock was set back.
  const ageMs = Math.abs(Date.now() - newestToken.receivedAt);
  return (
    refreshToken === newestToken.refreshToken && ageMs < DELAY_BEFORE_USING_NEW_REFRESH_TOKEN_MS
  );
}

/*
 * Import nothing here, because browsers must download this file before they can show the first page.
 */

const logTexts = new WeakMap<object, string>();

/**
 * Sets the text that logs and crash reports contain instead of an error. Use this for errors that may
 * quote what the user has written.
 */
export function setLogTextOfError(error: object, logText: string): void {
  logTexts.set(error, logText);
}

/** Returns the text from `setLogTextOfError`, or undefined if the error itself may be logged. */
export const getLogTextOfError = (error: unknown): string | undefined =>
  typeof error === 'object' && error !== null ? logTexts.get(error) : undefined;

/*
 * The values that the app uses if the configuration service has no value for a key or cannot be
 * reached.
 */

export { defaultContacts } from './defaultContacts';
export { defaultSummaryPrompts, getDefaultSummaryPrompt } from './summaryPrompts';
export { voices } from './voices';

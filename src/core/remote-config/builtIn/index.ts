/* The values that the app uses if the configuration service has none or cannot be reached. */

export { defaultContacts } from './defaultContacts';
export { defaultSummaryPrompts, getDefaultSummaryPrompt } from './summaryPrompts';
export { voices } from './voices';

/** What the app goes on with where the configuration service has nothing. */
export { defaultContacts } from './defaultContacts';
export { defaultSummaryPrompts, getDefaultSummaryPrompt } from './summaryPrompts';
export { voices } from './voices';

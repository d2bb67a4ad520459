export { getWebviewQueries, resolvePageAddress } from './feedbackAddress';
export { usePageAddress } from './usePageAddress';
export { openFeedbackEmail } from './openFeedbackEmail';

export { getWebviewQueries } from './feedbackAddress';
export { openFeedbackEmail } from './openFeedbackEmail';
export { usePageAddress } from './usePageAddress';

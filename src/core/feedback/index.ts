export { getWebviewQueries, resolvePageAddress } from './feedbackAddress';
export { openFeedbackEmail } from './openFeedbackEmail';

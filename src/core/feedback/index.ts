export { getWebviewQueries } from './feedbackUrl';
export { openFeedbackEmail } from './openFeedbackEmail';
export { useUrlWithTokens } from './useUrlWithTokens';

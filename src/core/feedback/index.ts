export { getWebviewQueries } from './feedbackUrl';
export { openFeedbackEmail } from './openFeedbackEmail';
export { useSignedInUrl } from './useSignedInUrl';

export { getWebviewQueries } from './feedbackUrl';
export { openFeedbackEmail } from './openFeedbackEmail';
export { useFeedbackUrlWithSignInTokens } from './useFeedbackUrlWithSignInTokens';

export { getWebviewQueries } from './feedbackUrl';
export { openFeedbackPage } from './openFeedbackPage';
// The name in the documented interface, although the function opens no e-mail.
export { openFeedbackPage as openFeedbackEmail } from './openFeedbackPage';
export { useFeedbackUrlWithSignInTokens } from './useFeedbackUrlWithSignInTokens';

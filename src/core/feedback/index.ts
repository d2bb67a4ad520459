export { getWebviewQueries } from './feedbackUrl';
export { openFeedbackPage } from './openFeedbackPage';
// The documented interface requires the name `openFeedbackEmail`, but the function opens no e-mail.
export { openFeedbackPage as openFeedbackEmail } from './openFeedbackPage';
export { useFeedbackUrlWithSignInTokens } from './useFeedbackUrlWithSignInTokens';

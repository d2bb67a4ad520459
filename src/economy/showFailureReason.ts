import { getFailureMessage } from '@/ai/jobs/getFailureMessage';
import { SERVER_ERROR_TEXT, showErrorToast } from '@/core/api';

/**
 * Shows why a request has failed: the server's text for the user, or a general one. Shows nothing if
 * the API client has already shown the error.
 */
export const showFailureReason = (error: unknown): void =>
  showErrorToast(error, getFailureMessage(error, SERVER_ERROR_TEXT));

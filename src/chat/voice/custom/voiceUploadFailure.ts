import { sensorTrack } from '@/core/analytics';
import { toast } from '@/platform/toast';

export const trackVoiceUploadFailure = (message: string): void =>
  sensorTrack.track('upload_voice_failed', { content_info: { content: message } });

/**
 * Shows the user why a recording cannot be used. Analytics receives the same text, in the user's
 * language.
 */
export function showVoiceUploadErrorToast(problem: string, toastOptions?: { id: string }): void {
  toast.error(problem, toastOptions);
  trackVoiceUploadFailure(problem);
}

import { apiClient, apiPath, WITHOUT_ERROR_TOASTS } from '@/core/api';
import type { StoredFile } from '@/core/uploads';

/** A cloned voice that the user has saved. */
export interface VoiceProfile {
  id: string;
  /** The id with which roles and speech requests refer to the voice. */
  voiceId: string;
  title?: string;
  previewAudioUrl: string;
}

export interface PaginatedVoiceProfiles {
  profiles: VoiceProfile[];
  /** The key of the next page. Undefined or empty on the last page. */
  loadMoreKey?: string;
}

/**
 * The state of a clone job. While the job is running, `previewAudioUrl` and `error` are missing.
 */
export interface VoiceCloneResult {
  voiceId?: string;
  previewAudioUrl?: string;
  error?: { stage: string; message: string };
}

export interface VoiceProfileStats {
  /** The number of the user's saved voices. */
  currentCount: number;
}

export const voiceApi = {
  /** Fetches a page of the user's saved voices. `loadMoreKey` is empty for the first page. */
  getList: (query: { limit: number; loadMoreKey: string }) =>
    apiClient.get<PaginatedVoiceProfiles>('/v1/voice-profiles', query),
  /** Starts a job that clones a voice from an uploaded recording. */
  uploadAsync: (fileInfo: StoredFile) =>
    apiClient.post<{ id: string }>(
      '/v1/voice-clone-jobs/upload/async',
      { fileInfo },
      { needs: 'id' },
    ),
  getCloneResult: (id: string) =>
    apiClient.get<VoiceCloneResult>('/v1/voice-clone-jobs/details', { id }, WITHOUT_ERROR_TOASTS),
  getStats: () => apiClient.get<VoiceProfileStats>('/v1/voice-profiles/stats'),
  createProfile: (body: { jobId: string; title: string }) =>
    apiClient.post('/v1/voice-profiles', body),
  updateProfile: (id: string, body: { title: string }) =>
    apiClient.patch(apiPath`/v1/voice-profiles/${id}`, body),
  deleteProfile: (id: string) => apiClient.delete(apiPath`/v1/voice-profiles/${id}`),
};

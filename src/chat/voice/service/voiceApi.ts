import { apiClient, apiPath, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { getVoiceCloneQuota } from '@/core/balance';
import type { StoredFile } from '@/core/uploads';

/** A cloned voice that the user has saved. */
export interface VoiceProfile {
  /** The id with which the user renames or deletes the voice. */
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

/** The state of a clone job. While the job is running, all fields are missing. */
export interface VoiceCloneResult {
  /** Set if the job has succeeded. */
  voiceId?: string;
  /** Set if the job has succeeded. */
  previewAudioUrl?: string;
  /** Set if the job has failed. */
  error?: { stage: string; message: string };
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
  /** Fetches the state of a clone job, which may still be running. */
  getCloneResult: (id: string) =>
    apiClient.get<VoiceCloneResult>('/v1/voice-clone-jobs/details', { id }, WITHOUT_ERROR_TOASTS),
  getStats: getVoiceCloneQuota,
  createProfile: (body: { jobId: string; title: string }) =>
    apiClient.post('/v1/voice-profiles', body),
  updateProfile: (id: string, body: { title: string }) =>
    apiClient.patch(apiPath`/v1/voice-profiles/${id}`, body),
  deleteProfile: (id: string) => apiClient.delete(apiPath`/v1/voice-profiles/${id}`),
};

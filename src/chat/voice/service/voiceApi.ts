import { apiClient, apiPath, QUIETLY } from '@/core/api';
import type { StoredFile } from '@/core/uploads';

/** A voice that the user has made and kept. */
export interface VoiceProfile {
  id: string;
  /** What roles and the speech services know the voice by. */
  voiceId: string;
  title?: string;
  /** The address of a short sample. */
  previewAudioUrl: string;
}

export interface VoiceProfilePage {
  profiles: VoiceProfile[];
  /** Missing or empty on the last page. */
  loadMoreKey?: string;
}

/** A job that has neither a sample nor an error still runs. */
export interface VoiceCloneResult {
  voiceId?: string;
  previewAudioUrl?: string;
  error?: { stage: string; message: string };
}

export interface VoiceProfileStats {
  /** How many voices the user has. */
  currentCount: number;
}

/** The user's own voices on the server. */
export const voiceApi = {
  getList: (query: { limit: number; loadMoreKey: string }) =>
    apiClient.get<VoiceProfilePage>('/v1/voice-profiles', query),
  /** Starts to make a voice out of an uploaded recording. */
  uploadAsync: (fileInfo: StoredFile) =>
    apiClient.post<{ id: string }>(
      '/v1/voice-clone-jobs/upload/async',
      { fileInfo },
      { needs: 'id' },
    ),
  getCloneResult: (id: string) =>
    apiClient.get<VoiceCloneResult>('/v1/voice-clone-jobs/details', { id }, QUIETLY),
  getStats: () => apiClient.get<VoiceProfileStats>('/v1/voice-profiles/stats'),
  createProfile: (body: { jobId: string; title: string }) =>
    apiClient.post('/v1/voice-profiles', body),
  updateProfile: (id: string, body: { title: string }) =>
    apiClient.patch(apiPath`/v1/voice-profiles/${id}`, body),
  deleteProfile: (id: string) => apiClient.delete(apiPath`/v1/voice-profiles/${id}`),
};

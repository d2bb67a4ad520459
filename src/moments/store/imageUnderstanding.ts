import {
  getAiImageUnderstandResult,
  IMAGE_POLL_INTERVAL,
  IMAGE_POLL_MAX_TIME,
  ImageUsage,
  isFinalJobError,
  pollResult,
  postAiImageUnderstand,
} from '@/ai';
import { sensorTrack } from '@/core/analytics';
import { getServerError } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { createPerSessionValue, getSessionSignal, rejectIfAborted } from '@/core/events';
import { i18n } from '@/core/i18n';
import { momentsAtom, store, updateMoments } from '@/core/state';
import type { StoredFile } from '@/core/uploads';
import { MomentImageUnderstandStatus as Status, type MomentItem } from '@/model';
import { getUploadedImageKey } from './momentImages';
import { updateMoment } from './momentList';

/** The server's error code for images that the moderation has rejected. */
const IMAGE_REFUSED_CODE = 1205;

const FAILURE_TEXTS = {
  [Status.REJECTED]: '内容暂不符合发布要求，换张图试试吧',
  [Status.FAILED]: '图片发送失败，请重试',
};

/** The ids of moments whose images are being processed, so that no image is sent twice. */
const getActiveMomentIds = createPerSessionValue(() => new Set<string>());

const waitForDescription = (jobId: string): Promise<string> =>
  pollResult(getAiImageUnderstandResult, {
    id: jobId,
    maxTime: IMAGE_POLL_MAX_TIME,
    interval: IMAGE_POLL_INTERVAL,
  });

const getFailedStatus = (error: unknown): Status.REJECTED | Status.FAILED =>
  isFinalJobError(error) || getServerError(error).code === IMAGE_REFUSED_CODE
    ? Status.REJECTED
    : Status.FAILED;

/**
 * Returns the reason of an error for the log. Leaves out error texts from the server, because they
 * may quote the user.
 */
const getLoggableReason = (error: unknown): string =>
  isFinalJobError(error) || !(error instanceof Error) ? 'refused' : error.message;

function trackDescriptionFailure(id: string, status: Status.REJECTED | Status.FAILED): void {
  sensorTrack.click('create_personal_update_failed', {
    content_info: { id, content: i18n.t(FAILURE_TEXTS[status]) },
    event_info: { current_page_name: 'PERSONAL_UPDATE' },
    page_info: { type: '1' },
  });
}

/** Changes a post, unless the user has signed out since the task began. */
const updateMomentInSession = (
  id: string,
  signal: AbortSignal,
  changes: Partial<MomentItem>,
): void =>
  updateMoments(signal, (moments) =>
    moments.map((moment) => (moment.id === id ? { ...moment, ...changes } : moment)),
  );

/** Waits for a job, and stores the description of the image in the moment. */
async function waitAndStoreDescription(
  id: string,
  jobId: string,
  signal: AbortSignal,
): Promise<string> {
  const imageUnderstandResult = await rejectIfAborted(signal, waitForDescription(jobId));
  updateMomentInSession(id, signal, {
    imageUnderstandResult,
    imageUnderstandStatus: Status.SUCCESS,
    // The job has ended, so delete its id.
    imageUnderstandId: undefined,
  });
  return imageUnderstandResult;
}

interface DescriptionRequest {
  /** The id of the moment. */
  id: string;
  /** Starts the server's job for the image, or returns the id of a job that was started before. */
  getJobId: (signal: AbortSignal) => Promise<string>;
  /** Whether to report a failure to analytics. */
  tracksFailure: boolean;
}

/**
 * Gets the description of a moment's image, and stores it in the moment. If a step fails, stores
 * the failure in the moment, and rejects. After a sign-out, the image stays pending.
 */
async function describeImage({ id, getJobId, tracksFailure }: DescriptionRequest): Promise<string> {
  const signal = getSessionSignal();
  const activeMomentIds = getActiveMomentIds();
  activeMomentIds.add(id);
  try {
    const jobId = await getJobId(signal);
    return await waitAndStoreDescription(id, jobId, signal);
  } catch (error) {
    if (!signal.aborted) {
      const status = getFailedStatus(error);
      logger.error(`图片理解处理失败 (momentId: ${id}):`, getLoggableReason(error));
      updateMomentInSession(id, signal, { imageUnderstandStatus: status });
      if (tracksFailure) trackDescriptionFailure(id, status);
    }
    throw error;
  } finally {
    activeMomentIds.delete(id);
  }
}

/**
 * Asks the server for a description of a moment's uploaded image, so that the roles know what the
 * image shows. Stores the progress in the moment. Rejects if the request fails.
 */
export function processImageUnderstanding(id: string, file: StoredFile): Promise<string> {
  async function startJob(signal: AbortSignal): Promise<string> {
    updateMomentInSession(id, signal, { imageUnderstandStatus: Status.PENDING });
    const job = await rejectIfAborted(signal, postAiImageUnderstand(file, ImageUsage.Moment));
    if (!job?.id) throw new Error('The server has started no job for the image');
    // Store the job's id, so that the app can continue to wait for the job after a restart.
    updateMomentInSession(id, signal, { imageUnderstandId: job.id });
    return job.id;
  }
  return describeImage({ id, getJobId: startJob, tracksFailure: true });
}

/**
 * Gets the description of an image that was still being processed when the app was closed. Rejects
 * if a request fails or the server cannot describe the image.
 */
async function resume({ id, image, imageUnderstandId: jobId }: MomentItem): Promise<void> {
  if (jobId) {
    await describeImage({ id, getJobId: async () => jobId, tracksFailure: false });
    return;
  }
  const key = getUploadedImageKey(image);
  if (key) {
    // The app was closed before the server had accepted the request, so send the request again.
    await processImageUnderstanding(id, { key });
    return;
  }
  // Old versions of the app posted moments without waiting for the upload of the image. This image
  // was never uploaded and is lost, so store a failure.
  updateMoment(id, () => ({ imageUnderstandStatus: Status.FAILED }));
}

/**
 * Continues to wait for image descriptions that were still pending when the app was closed. Never
 * rejects.
 */
export async function resumePendingImageUnderstanding(): Promise<void> {
  const activeMomentIds = getActiveMomentIds();
  const pendingMoments = store
    .get(momentsAtom)
    .filter(
      (moment) =>
        moment.imageUnderstandStatus === Status.PENDING && !activeMomentIds.has(moment.id),
    );
  // Ignore failures, because they are already stored in the moments.
  await Promise.allSettled(pendingMoments.map(resume));
}

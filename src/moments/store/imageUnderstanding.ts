import {
  getAiImageUnderstandResult,
  getLoggableReason,
  IMAGE_POLL_INTERVAL,
  IMAGE_POLL_MAX_TIME,
  ImageUsage,
  isNonRetryableJobError,
  pollResult,
  postAiImageUnderstand,
} from '@/ai';
import { sensorTrack } from '@/core/analytics';
import { getServerError, isNetworkError } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionSignal, memoizeUntilSignOut, rejectIfAborted } from '@/core/events';
import { i18n } from '@/core/i18n';
import { atomStore, momentsAtom, updateStoredMoments } from '@/core/state';
import type { StoredFile } from '@/core/uploads';
import { MomentImageUnderstandStatus as Status, type MomentItem } from '@/model';
import { getUploadedImageKey } from './momentImages';
import { findMoment } from './momentList';

/*
 * The server describes the image of each moment in words, so that the roles know what it shows. It
 * does so in a job, which takes some time, and the user pays for it.
 */

/** The server's error code for images that moderation has rejected. */
const IMAGE_REFUSED_CODE = 1205;

const FAILURE_TEXTS = {
  [Status.REJECTED]: '内容暂不符合发布要求，换张图试试吧',
  [Status.FAILED]: '图片发送失败，请重试',
};

/**
 * The ids of moments whose images are being described. `resumePendingImageUnderstanding` skips
 * them.
 */
const getMomentIdsWithImageJobs = memoizeUntilSignOut(() => new Set<string>());

const waitForImageDescription = (jobId: string): Promise<string> =>
  pollResult(getAiImageUnderstandResult, {
    id: jobId,
    maxTime: IMAGE_POLL_MAX_TIME,
    interval: IMAGE_POLL_INTERVAL,
  });

/** Returns REJECTED if the user must choose another image, and FAILED for all other errors. */
function getFailureStatus(error: unknown): Status.REJECTED | Status.FAILED {
  const isRefused = getServerError(error).code === IMAGE_REFUSED_CODE;
  return isRefused || isNonRetryableJobError(error) ? Status.REJECTED : Status.FAILED;
}

function trackImageDescriptionFailure(id: string, status: Status.REJECTED | Status.FAILED): void {
  sensorTrack.click('create_personal_update_failed', {
    content_info: { id, content: i18n.t(FAILURE_TEXTS[status]) },
    event_info: { current_page_name: 'PERSONAL_UPDATE' },
    page_info: { type: '1' },
  });
}

const updateMomentUnlessAborted = (
  id: string,
  signal: AbortSignal,
  changes: Partial<MomentItem>,
): void =>
  updateStoredMoments(signal, (moments) =>
    moments.map((moment) => (moment.id === id ? { ...moment, ...changes } : moment)),
  );

/**
 * Starts the server's job that describes an image, which costs the user money. Resolves to the id
 * of the job.
 */
async function startImageDescriptionJob(
  id: string,
  file: StoredFile,
  signal: AbortSignal,
): Promise<string> {
  updateMomentUnlessAborted(id, signal, {
    imageUnderstandStatus: Status.PENDING,
    imageUnderstandId: undefined,
  });
  // The moment's id is the idempotency key. If the app was closed before the response arrived, it
  // sends this request again after a restart, and the user must not pay twice.
  const request = postAiImageUnderstand(file, ImageUsage.Moment, undefined, id);
  const job = await rejectIfAborted(signal, request);
  if (!job?.id) throw new Error('The server has started no job for the image');
  // Store the job's id, so that the app can continue to wait for the job after a restart.
  updateMomentUnlessAborted(id, signal, { imageUnderstandId: job.id });
  return job.id;
}

/**
 * A job in which the server describes an image. "new": the app must still start the job. "started":
 * the app started the job before it was closed, and only has to wait for the result.
 */
type ImageDescriptionJob = { kind: 'new'; file: StoredFile } | { kind: 'started'; jobId: string };

/**
 * Gets the description of a moment's image from the server, and stores the description in the
 * moment. If a step fails, stores the failure and rejects. After a sign-out, rejects without
 * storing a failure.
 */
async function describeImage(id: string, job: ImageDescriptionJob): Promise<string> {
  const signal = getSessionSignal();
  const momentIdsBeingDescribed = getMomentIdsWithImageJobs();
  momentIdsBeingDescribed.add(id);
  try {
    const jobId =
      job.kind === 'new' ? await startImageDescriptionJob(id, job.file, signal) : job.jobId;
    const description = await rejectIfAborted(signal, waitForImageDescription(jobId));
    updateMomentUnlessAborted(id, signal, {
      imageUnderstandResult: description,
      imageUnderstandStatus: Status.SUCCESS,
      // Delete the id of the finished job. Otherwise, the app would ask for its result again after
      // a restart.
      imageUnderstandId: undefined,
    });
    return description;
  } catch (error) {
    // If only the connection was lost, leave the status at PENDING. The app then waits for the job
    // again when the user is back online.
    const isJobRunning = isNetworkError(error) && !!findMoment(id)?.imageUnderstandId;
    if (!signal.aborted && !isJobRunning) {
      const status = getFailureStatus(error);
      logger.error(`图片理解处理失败 (momentId: ${id}):`, getLoggableReason(error));
      updateMomentUnlessAborted(id, signal, { imageUnderstandStatus: status });
      if (job.kind === 'new') trackImageDescriptionFailure(id, status);
    }
    throw error;
  } finally {
    momentIdsBeingDescribed.delete(id);
  }
}

/**
 * Gets a description of a moment's uploaded image from the server. Rejects if this fails. If the
 * moment's status then is FAILED or REJECTED, the user can only post the image again, as another
 * moment.
 */
export const processImageUnderstanding = (id: string, file: StoredFile): Promise<string> =>
  describeImage(id, { kind: 'new', file });

/**
 * Gets the description of an image that was still being processed when the app was closed. Rejects
 * if a request fails or the server cannot describe the image.
 */
async function resumeImageDescription(moment: MomentItem): Promise<void> {
  const signal = getSessionSignal();
  const { id, image, imageUnderstandId: jobId } = moment;
  if (jobId) {
    await describeImage(id, { kind: 'started', jobId });
    return;
  }
  const key = getUploadedImageKey(image);
  if (key) {
    // The app was closed before the server had responded to the request, so send it again.
    await processImageUnderstanding(id, { key });
    return;
  }
  // This moment has no uploaded image, because old versions of the app did not wait for the upload.
  // The image is lost, so store a failure.
  updateMomentUnlessAborted(id, signal, { imageUnderstandStatus: Status.FAILED });
}

/**
 * Continues to wait for image descriptions that were still pending when the app was closed or the
 * connection was lost. Never rejects.
 */
export async function resumePendingImageUnderstanding(): Promise<void> {
  const momentIdsBeingDescribed = getMomentIdsWithImageJobs();
  const pendingMoments = atomStore
    .get(momentsAtom)
    .filter(
      (moment) =>
        moment.imageUnderstandStatus === Status.PENDING && !momentIdsBeingDescribed.has(moment.id),
    );
  // Ignore rejections, because `describeImage` has already stored the failures.
  await Promise.allSettled(pendingMoments.map(resumeImageDescription));
}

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
import { QINIU_URLS, type StoredFile } from '@/core/uploads';
import { MomentImageUnderstandStatus as Status, type MomentItem } from '@/model';
import { getMomentImageUri } from './momentImages';

/** The server's error code for images that the moderation has rejected. */
const IMAGE_REFUSED_CODE = 1205;

const FAILURE_TEXTS = {
  [Status.REJECTED]: '内容暂不符合发布要求，换张图试试吧',
  [Status.FAILED]: '图片发送失败，请重试',
};

/** The ids of moments whose images are being processed, so that no image is sent twice. */
const getActiveMomentIds = createPerSessionValue(() => new Set<string>());

/**
 * Returns a function that updates a moment. After the current session has ended, the function does
 * nothing.
 */
function createMomentUpdater(id: string): (changes: Partial<MomentItem>) => void {
  const session = getSessionSignal();
  return (changes) =>
    updateMoments(session, (moments) =>
      moments.map((moment) => (moment.id === id ? { ...moment, ...changes } : moment)),
    );
}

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

function trackFailure(id: string, status: Status.REJECTED | Status.FAILED): void {
  sensorTrack.click('create_personal_update_failed', {
    content_info: { id, content: i18n.t(FAILURE_TEXTS[status]) },
    event_info: { current_page_name: 'PERSONAL_UPDATE' },
    page_info: { type: '1' },
  });
}

/**
 * Asks the server for a description of a moment's uploaded image, so that the roles know what the
 * image shows. Stores the progress in the moment. Rejects if the request fails.
 */
export async function processImageUnderstanding(id: string, file: StoredFile): Promise<string> {
  const signal = getSessionSignal();
  const update = createMomentUpdater(id);
  const activeMomentIds = getActiveMomentIds();
  activeMomentIds.add(id);
  try {
    update({ imageUnderstandStatus: Status.PENDING });
    const job = await rejectIfAborted(signal, postAiImageUnderstand(file, ImageUsage.Moment));
    if (!job?.id) throw new Error('The server has started no job for the image');
    update({ imageUnderstandId: job.id });
    const imageUnderstandResult = await rejectIfAborted(signal, waitForDescription(job.id));
    update({ imageUnderstandResult, imageUnderstandStatus: Status.SUCCESS });
    return imageUnderstandResult;
  } catch (error) {
    // A sign-out is not a failure, so do not mark the image as failed. The image stays pending.
    if (signal.aborted) throw error;
    logger.error('图片理解处理失败:', getLoggableReason(error));
    const status = getFailedStatus(error);
    update({ imageUnderstandStatus: status });
    trackFailure(id, status);
    throw error;
  } finally {
    activeMomentIds.delete(id);
  }
}

/**
 * Requests the description of an image again. Needed if the app was closed before the server had
 * accepted the first request. Never rejects.
 */
async function requestDescriptionAgain({ id, image = '' }: MomentItem): Promise<void> {
  if (!image.startsWith(QINIU_URLS)) {
    // Old versions of the app posted a moment before they uploaded its image. Such an image is
    // lost.
    const update = createMomentUpdater(id);
    update({ imageUnderstandStatus: Status.FAILED });
    return;
  }
  const file = { key: getMomentImageUri(image)!.slice(QINIU_URLS.length) };
  // Ignore the error here, because it is already stored in the moment.
  await processImageUnderstanding(id, file).catch(() => undefined);
}

/**
 * Waits for the description of a moment's image, and stores the result in the moment. Never
 * rejects.
 */
async function resume(moment: MomentItem): Promise<void> {
  const { id, imageUnderstandId: jobId } = moment;
  if (!jobId) return requestDescriptionAgain(moment);
  const signal = getSessionSignal();
  const update = createMomentUpdater(id);
  const activeMomentIds = getActiveMomentIds();
  activeMomentIds.add(id);
  try {
    const imageUnderstandResult = await waitForDescription(jobId);
    update({
      imageUnderstandResult,
      imageUnderstandStatus: Status.SUCCESS,
      imageUnderstandId: undefined,
    });
  } catch (error) {
    if (signal.aborted) return;
    logger.error(`图片理解处理失败 (momentId: ${id}):`, getLoggableReason(error));
    update({ imageUnderstandStatus: getFailedStatus(error) });
  } finally {
    activeMomentIds.delete(id);
  }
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
  await Promise.all(pendingMoments.map(resume));
}

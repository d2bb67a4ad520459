import {
  getAiImageUnderstandResult,
  IMAGE_POLL_INTERVAL,
  IMAGE_POLL_MAX_TIME,
  ImageUsage,
  isBusinessError,
  pollResult,
  postAiImageUnderstand,
} from '@/ai';
import { sensorTrack } from '@/core/analytics';
import { getServerError } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { createPerSession, getSessionSignal, rejectIfAborted } from '@/core/events';
import { i18n } from '@/core/i18n';
import { momentsAtom, store, updateMoments } from '@/core/state';
import { QINIU_URLS, type StoredFile } from '@/core/uploads';
import { MomentImageUnderstandStatus as Status, type MomentItem } from '@/model';
import { toMomentPictureUri } from './keepPicture';

/** The error code for images that the moderation has refused. */
const PICTURE_REFUSED = 1205;

const FAILURE_TEXTS = {
  [Status.REJECTED]: '内容暂不符合发布要求，换张图试试吧',
  [Status.FAILED]: '图片发送失败，请重试',
};

/** The ids of moments whose images are being processed, so that no image is sent twice. */
const getInWork = createPerSession(() => new Set<string>());

/**
 * Returns a function that updates a moment. It does nothing after the current session has ended.
 */
function writerOf(id: string): (changes: Partial<MomentItem>) => void {
  const session = getSessionSignal();
  return (changes) =>
    updateMoments(session, (moments) =>
      moments.map((moment) => (moment.id === id ? { ...moment, ...changes } : moment)),
    );
}

const poll = (id: string): Promise<string> =>
  pollResult(getAiImageUnderstandResult, {
    id,
    maxTime: IMAGE_POLL_MAX_TIME,
    interval: IMAGE_POLL_INTERVAL,
  });

const judge = (error: unknown): Status.REJECTED | Status.FAILED =>
  isBusinessError(error) || getServerError(error).code === PICTURE_REFUSED
    ? Status.REJECTED
    : Status.FAILED;

/**
 * Returns a reason that can be logged. Error texts from the server may quote the user, so leave
 * them out.
 */
const describe = (error: unknown): string =>
  isBusinessError(error) || !(error instanceof Error) ? 'refused' : error.message;

function tellFailure(id: string, status: Status.REJECTED | Status.FAILED): void {
  sensorTrack.click('create_personal_update_failed', {
    content_info: { id, content: i18n.t(FAILURE_TEXTS[status]) },
    event_info: { current_page_name: 'PERSONAL_UPDATE' },
    page_info: { type: '1' },
  });
}

/**
 * Requests a description of a moment's uploaded image, which tells the roles what the image shows.
 * Stores the progress in the moment. Rejects if that fails.
 */
export async function processImageUnderstanding(id: string, file: StoredFile): Promise<string> {
  const signal = getSessionSignal();
  const write = writerOf(id);
  const inWork = getInWork();
  inWork.add(id);
  try {
    write({ imageUnderstandStatus: Status.PENDING });
    const job = await rejectIfAborted(signal, postAiImageUnderstand(file, ImageUsage.Moment));
    if (!job?.id) throw new Error('The description of the picture has no job');
    write({ imageUnderstandId: job.id });
    const imageUnderstandResult = await rejectIfAborted(signal, poll(job.id));
    write({ imageUnderstandResult, imageUnderstandStatus: Status.SUCCESS });
    return imageUnderstandResult;
  } catch (error) {
    // After a sign-out the image stays pending, and is resumed after the next sign-in.
    if (signal.aborted) throw error;
    logger.error('图片理解处理失败:', describe(error));
    const status = judge(error);
    write({ imageUnderstandStatus: status });
    tellFailure(id, status);
    throw error;
  } finally {
    inWork.delete(id);
  }
}

/** Requests the description again if the app was closed before it had an id for the request. */
async function beginAgain({ id, image = '' }: MomentItem): Promise<void> {
  if (!image.startsWith(QINIU_URLS)) {
    // Old versions of the app posted a moment before its image was uploaded, so the image is lost.
    writerOf(id)({ imageUnderstandStatus: Status.FAILED });
    return;
  }
  const file = { key: toMomentPictureUri(image)!.slice(QINIU_URLS.length) };
  // The error is stored in the moment.
  await processImageUnderstanding(id, file).catch(() => undefined);
}

async function resume(moment: MomentItem): Promise<void> {
  const { id, imageUnderstandId: jobId } = moment;
  if (!jobId) return beginAgain(moment);
  const signal = getSessionSignal();
  const write = writerOf(id);
  const inWork = getInWork();
  inWork.add(id);
  try {
    const imageUnderstandResult = await poll(jobId);
    write({
      imageUnderstandResult,
      imageUnderstandStatus: Status.SUCCESS,
      imageUnderstandId: undefined,
    });
  } catch (error) {
    if (signal.aborted) return;
    logger.error(`图片理解处理失败 (momentId: ${id}):`, describe(error));
    write({ imageUnderstandStatus: judge(error) });
  } finally {
    inWork.delete(id);
  }
}

/** Continues to wait for the image descriptions that were pending when the app was closed. */
export async function resumePendingImageUnderstanding(): Promise<void> {
  const waiting = store
    .get(momentsAtom)
    .filter(
      (moment) => moment.imageUnderstandStatus === Status.PENDING && !getInWork().has(moment.id),
    );
  await Promise.all(waiting.map(resume));
}
